import { keepBesides } from '@/records/loadedData';

type Lists<Records> = { [Name in keyof Records]: readonly unknown[] };

/**
 * For what a page makes of thousands of records: it is made again only when one of them is another object, or the day is
 * another, or one of the further arguments. Otherwise the page gets what it has, and nothing is drawn.
 */
export function buildOnChange<Records extends Lists<Records>, Others extends unknown[], Built>(
  build: (records: Records, ...others: Others) => Built,
) {
  const last = keepBesides<'', { records: Records; others: unknown[]; built: Built }>();
  return (records: Records, ...others: Others): Built => {
    // This moment is another one after a journey, too.
    const today = new Date().setHours(0, 0, 0, 0);
    const given = [...others, today];
    const known = last.get('');
    if (known && areSame(known.others, given) && haveSame(known.records, records)) return known.built;
    const built = build(records, ...others);
    last.set('', { records, others: given, built });
    return built;
  };
}

function haveSame<Records extends Lists<Records>>(one: Records, other: Records): boolean {
  return (Object.keys(one) as (keyof Records)[]).every((name) => areSame(one[name], other[name]));
}

function areSame(one: readonly unknown[], other: readonly unknown[]): boolean {
  return one.length === other.length && one.every((item, index) => Object.is(item, other[index]));
}
