/** One line of the table. Its median is held against its limit. */
export interface Figure {
  name: string;
  values: number[];
  /** Milliseconds unless given. */
  unit?: string;
  limit?: number;
}

/** What a file in `e2e/measures/` exports. */
export type Measure = () => Promise<Figure[]>;

const TIMES_THE_BARE_READS = 1.5;

/** The results of so many runs, one after the other. */
export async function inTurn<Answer>(runs: number, run: (index: number) => Answer | Promise<Answer>) {
  const answers: Answer[] = [];
  // oxlint-disable-next-line no-await-in-loop -- side by side they would slow each other down
  for (let index = 0; index < runs; index++) answers.push(await run(index));
  return answers;
}

export async function timeOnce(action: () => unknown): Promise<number> {
  const begin = performance.now();
  await action();
  return performance.now() - begin;
}

/** The milliseconds of each of so many runs. */
export function timeRuns(runs: number, action: (index: number) => unknown): Promise<number[]> {
  return inTurn(runs, (index) => timeOnce(() => action(index)));
}

/** Divides each time by that of the bare reads made right beside it, when the machine was about as busy. */
export function compareWithBareReads(name: string, pairs: [whole: number, bare: number][]): Figure[] {
  return [
    { name, values: pairs.map(([whole]) => whole) },
    { name: '  its bare reads', values: pairs.map(([, bare]) => bare) },
    {
      name: '  against them',
      values: pairs.map(([whole, bare]) => whole / bare),
      unit: '×',
      limit: TIMES_THE_BARE_READS,
    },
  ];
}
