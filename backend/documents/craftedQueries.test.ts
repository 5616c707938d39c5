import { startTestBackend, type TestBackend } from '@/tests/backend';
import { createChance } from '@/tests/chance';

/**
 * Queries as no honest client sends them. The rules grant a list only to those who ask for "acme" alone, so whatever is
 * granted may find nothing else.
 */
let backend: TestBackend;

beforeAll(async () => {
  backend = await startTestBackend({
    recordRules: { 'notes/{id}': { list: (_, { equals }) => equals.companyId === 'acme' } },
  });
  await backend.put({
    'notes/own': { companyId: 'acme', n: 1, tags: ['acme'], 'odd`name': 'acme' },
    'notes/own2': { companyId: 'acme', n: 2 },
    'notes/other': { companyId: 'bolt', n: 1, tags: ['acme', 'bolt'], acme: 'acme' },
    'notes/map': { companyId: { companyId: 'acme' }, n: 3 },
    'notes/list': { companyId: ['acme'], n: 4 },
    'notes/null': { companyId: null, n: 5 },
    'notes/none': { n: 6 },
  });
});
afterAll(() => backend.close());

/** The ids that are found; null when the query is refused. */
async function ask(structuredQuery: unknown) {
  const address = `http://127.0.0.1:${backend.port}/v1/projects/tavrel-local/databases/(default)/documents:runQuery`;
  const answer = await fetch(address, { method: 'POST', body: JSON.stringify({ structuredQuery }) });
  if (!answer.ok) return null;
  const rows = (await answer.json()) as { document?: { name: string } }[];
  return rows.flatMap(({ document }) => document?.name.split('/').at(-1) ?? []);
}

const field = { fieldPath: 'companyId' };
const own = { fieldFilter: { field, op: 'EQUAL', value: { stringValue: 'acme' } } };
const others = { unaryFilter: { field, op: 'IS_NOT_NULL' } };
const from = [{ collectionId: 'notes' }];

test.each<[string, unknown]>([
  ['a filter that is two', { from, where: { ...own, ...others } }],
  [
    'a filter that is also several',
    { from, where: { ...own, compositeFilter: { op: 'OR', filters: [own, others] } } },
  ],
  [
    'a value that is two',
    {
      from,
      where: { fieldFilter: { field, op: 'EQUAL', value: { stringValue: 'acme', nullValue: null } } },
    },
  ],
  [
    'a comparison that every object knows',
    { from, where: { fieldFilter: { field, op: 'constructor', value: { stringValue: 'acme' } } } },
  ],
  ['an order in two directions', { from, where: own, orderBy: [{ field, direction: 'SIDEWAYS' }] }],
  ['an order by two fields at once', { from, where: own, orderBy: [{ field, fieldPath: 'n' }] }],
  [
    'a cursor with a value that is two',
    {
      from,
      where: own,
      orderBy: [{ field }],
      startAt: { values: [{ stringValue: 'a', integerValue: 1 }] },
    },
  ],
  ['something that the search would leave out', { from, where: own, offset: 1 }],
])('%s is refused', async (_, query) => {
  expect(await ask(query)).toBeNull();
});

test('a field path of any length keeps nobody waiting', async () => {
  const many = Object.fromEntries(
    Array.from({ length: 2000 }, (_, n) => [`notes/many${n}`, { companyId: 'acme' }]),
  );
  await backend.put(many);
  const begin = performance.now();
  const answers: unknown[] = [];
  for (const fieldPath of ['a.'.repeat(1_000_000), '`a`.'.repeat(500_000), '.`\\`'.repeat(500_000)]) {
    const where = {
      compositeFilter: {
        op: 'AND',
        filters: [own, { unaryFilter: { field: { fieldPath }, op: 'IS_NULL' } }],
      },
    };
    answers.push(await ask({ from, where }));
  }
  const time = performance.now() - begin;
  await backend.records.commit(Object.keys(many).map((path) => ({ delete: path })));
  expect(answers).toEqual([null, null, null]);
  expect(time).toBeLessThan(2000);
});

/** `ROUNDS=100000` looks longer. */
const rounds = Number(process.env.ROUNDS ?? 3000);
const seed = Number(process.env.SEED ?? Date.now() % 1_000_000);
jest.setTimeout(30_000 + 20 * rounds);

test(`whatever is put together finds only what may be listed (SEED=${seed})`, async () => {
  const { below, pick, is } = createChance(seed);
  const words = [
    'companyId',
    'n',
    'tags',
    'acme',
    '`companyId`',
    'companyId.companyId',
    '__name__',
    '',
    'AND',
    'OR',
  ];
  const operators = [
    'EQUAL',
    'NOT_EQUAL',
    'IN',
    'NOT_IN',
    'ARRAY_CONTAINS',
    'GREATER_THAN',
    'LESS_THAN_OR_EQUAL',
  ];
  const others = ['IS_NULL', 'IS_NOT_NULL', 'IS_NAN', 'IS_NOT_NAN', 'constructor', 'toString', '__proto__'];
  const value = (): unknown =>
    pick([
      () => ({ stringValue: pick(['acme', 'bolt', '']) }),
      () => ({ nullValue: null }),
      () => ({ integerValue: below(7) }),
      () => ({ arrayValue: { values: [value(), value()] } }),
      () => ({ mapValue: { fields: { companyId: value() } } }),
      () => ({ ...(value() as object), ...(value() as object) }),
    ])();
  const path = () => ({ fieldPath: pick(words) });
  const filter = (depth = 0): Record<string, unknown> =>
    pick<() => Record<string, unknown>>([
      () => own,
      () => own,
      () => ({ fieldFilter: { field: path(), op: pick([...operators, ...others]), value: value() } }),
      () => ({ unaryFilter: { field: path(), op: pick([...others, ...operators]) } }),
      () => ({
        compositeFilter: {
          op: pick(['AND', 'AND', 'OR', 'and', 'NOT']),
          filters: Array.from({ length: depth < 3 ? below(4) : 0 }, () => filter(depth + 1)),
        },
      }),
      () => (depth < 3 ? { ...filter(depth + 1), ...filter(depth + 1) } : own),
    ])();
  /** Puts a part of the query where another one belongs, or something else altogether. */
  function disturb(part: unknown): unknown {
    if (is(0.02))
      return pick<unknown>([null, [], {}, '', 0, true, 'acme', value(), filter(), [part], part && { part }]);
    if (Array.isArray(part)) return part.map(disturb);
    if (typeof part !== 'object' || part === null) return part;
    return Object.fromEntries(Object.entries(part).map(([key, inner]) => [key, disturb(inner)]));
  }

  const allowed = ['own', 'own2'];
  let granted = 0;
  for (let round = 0; round < rounds; round++) {
    const cursor = () => ({ values: Array.from({ length: below(3) }, value), before: is(0.5) });
    const query = disturb({
      from,
      where: filter(),
      ...(is(0.4) && { orderBy: [{ field: path(), direction: pick(['ASCENDING', 'DESCENDING', 'x']) }] }),
      ...(is(0.2) && { startAt: cursor() }),
      ...(is(0.2) && { endAt: cursor() }),
      ...(is(0.2) && { limit: pick<unknown>([1, 0, -1, { value: 2 }, '3', {}]) }),
    });
    const found = await ask(query);
    if (!found) continue;
    granted += 1;
    if (!found.every((id) => allowed.includes(id))) {
      throw new Error(`${JSON.stringify(query)} found ${found.join(' ')}`);
    }
  }
  expect(granted).toBeGreaterThan(rounds / 50);
});
