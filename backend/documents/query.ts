import type { QueryFacts } from '@/backend/access/rules';
import { DocumentError } from '@/backend/documents/errors';
import { collectionOf, type Document, pathOf } from '@/backend/documents/paths';
import {
  checkValue,
  comparePaths,
  compareValues,
  fingerprint,
  getField,
  NULL,
  splitFieldPath,
  toPlain,
  typeOrder,
  type Value,
} from '@/backend/documents/values';

/** A query as the client sends it. */
export interface StructuredQuery {
  from?: { collectionId: string; allDescendants?: boolean }[];
  where?: WireFilter;
  orderBy?: { field: { fieldPath: string }; direction?: string }[];
  startAt?: Cursor;
  endAt?: Cursor;
  limit?: number | { value: number };
}

interface WireFilter {
  fieldFilter?: { field: { fieldPath: string }; op: string; value: Value };
  unaryFilter?: { field: { fieldPath: string }; op: string };
  compositeFilter?: { op: string; filters: WireFilter[] };
}

interface Cursor {
  values?: Value[];
  before?: boolean;
}

/** One of these values must stand in the field, or in its list. */
export interface Lookup {
  field: string;
  inList: boolean;
  values: Value[];
}

export interface Query {
  /** Path of the collection; with `group` only its last segment. */
  collection: string;
  group: boolean;
  /** Conditions that every result fulfils, for finding it through an index. */
  lookups: Lookup[];
  facts: QueryFacts;
  limit: number | null;
  /** By a field, not just by the records' ids. */
  isOrdered: boolean;
  isDescending: boolean;
  matches: (document: Document) => boolean;
  compare: (a: Document, b: Document) => number;
}

type Test = (document: Document) => boolean;

const NAME = '__name__';
/** Each of them is tried on every record. */
const MAX_CONDITIONS = 100;

/** The client answers the same question from its own memory: both must agree on every single record. */
export function compileQuery(parent: string, query: StructuredQuery): Query {
  const [from, ...more] = query.from ?? [];
  if (!from?.collectionId || more.length > 0) {
    throw new DocumentError('INVALID_ARGUMENT', 'A query needs exactly one collection.');
  }
  if (countConditions(query.where) + (query.orderBy?.length ?? 0) > MAX_CONDITIONS) {
    throw new DocumentError('INVALID_ARGUMENT', 'A query has too many conditions.');
  }
  const group = from.allDescendants === true;
  const collection = group || parent === '' ? from.collectionId : `${parent}/${from.collectionId}`;
  const tests: Test[] = [];
  const lookups: Lookup[] = [];
  // Without a prototype: the client chooses the names.
  const named = () => Object.create(null) as Record<string, never>;
  const facts: QueryFacts = { equals: named(), contains: named(), oneOf: named(), group };

  if (query.where) {
    tests.push(compileFilter(query.where));
    for (const filter of conjunction(query.where)) note(filter, lookups, facts);
  }

  const order = (query.orderBy ?? []).map(({ field, direction }) => ({
    fieldPath: field.fieldPath,
    read: reader(field.fieldPath),
    sign: direction === 'DESCENDING' ? -1 : 1,
  }));
  for (const { read } of order) tests.push((document) => read(document) !== undefined);

  /** Where a record stands in the result, seen from a cursor. */
  const position = (document: Document, values: Value[]) => {
    for (const [i, value] of values.entries()) {
      const { read, sign } = order[i]!;
      const difference = compareValues(read(document)!, value) * sign;
      if (difference !== 0) return difference;
    }
    return 0;
  };
  const valuesOf = ({ values = [] }: Cursor) => {
    if (values.length > order.length)
      throw new DocumentError('INVALID_ARGUMENT', 'A cursor has too many values.');
    return values.map((value, i) => valueOf(order[i]!.fieldPath, value));
  };
  if (query.startAt) {
    const values = valuesOf(query.startAt);
    const least = query.startAt.before ? 0 : 1;
    tests.push((document) => Math.sign(position(document, values)) >= least);
  }
  if (query.endAt) {
    const values = valuesOf(query.endAt);
    const most = query.endAt.before ? -1 : 0;
    tests.push((document) => Math.sign(position(document, values)) <= most);
  }

  const limit = typeof query.limit === 'object' ? query.limit.value : query.limit;
  const prefix = group && parent !== '' ? `${parent}/` : '';
  return {
    collection,
    group,
    lookups,
    facts,
    limit: limit ?? null,
    isOrdered: (query.orderBy ?? []).some(({ field }) => field.fieldPath !== NAME),
    isDescending: query.orderBy?.[0]?.direction === 'DESCENDING',
    matches(document) {
      const own = collectionOf(document.path);
      const inside = group
        ? document.path.startsWith(prefix) && own.slice(own.lastIndexOf('/') + 1) === collection
        : own === collection;
      return inside && tests.every((test) => test(document));
    },
    compare(a, b) {
      for (const { read, sign } of order) {
        const difference = compareValues(read(a)!, read(b)!);
        if (difference !== 0) return difference * sign;
      }
      return comparePaths(a.path, b.path);
    },
  };
}

function reader(fieldPath: string): (document: Document) => Value | undefined {
  if (fieldPath === NAME) return (document) => ({ referenceValue: document.path });
  const path = splitFieldPath(fieldPath);
  return (document) => getField(document.fields, path);
}

/** References are stored with the project's name in front; a record's own path has none. */
function normalizeReference(value: Value): Value {
  return value.referenceValue === undefined ? value : { referenceValue: pathOf(value.referenceValue) };
}

function valueOf(fieldPath: string, value: Value): Value {
  checkValue(value);
  if (fieldPath !== NAME) return value;
  const values = value.arrayValue?.values;
  return values ? { arrayValue: { values: values.map(normalizeReference) } } : normalizeReference(value);
}

function countConditions(filter: WireFilter | undefined): number {
  const parts = filter?.compositeFilter?.filters ?? [];
  return filter ? parts.reduce((count, part) => count + countConditions(part), 1) : 0;
}

/** The conditions that all have to hold. */
function conjunction(filter: WireFilter): WireFilter[] {
  const { compositeFilter } = filter;
  if (!compositeFilter) return [filter];
  return compositeFilter.op === 'AND' || compositeFilter.filters.length === 1
    ? compositeFilter.filters.flatMap(conjunction)
    : [];
}

function note(filter: WireFilter, lookups: Lookup[], facts: QueryFacts) {
  if (filter.unaryFilter?.op === 'IS_NULL') facts.equals[filter.unaryFilter.field.fieldPath] = null;
  if (!filter.fieldFilter) return;
  const { op } = filter.fieldFilter;
  const field = filter.fieldFilter.field.fieldPath;
  const value = valueOf(field, filter.fieldFilter.value);
  const plain = (item: Value) => item.referenceValue ?? toPlain(item);
  const values = value.arrayValue?.values ?? [];
  if (op === 'EQUAL') {
    facts.equals[field] = plain(value);
    lookups.push({ field, inList: false, values: [value] });
  } else if (op === 'IN') {
    facts.oneOf[field] = values.map(plain);
    lookups.push({ field, inList: false, values });
  } else if (op === 'ARRAY_CONTAINS') {
    facts.contains[field] = plain(value);
    lookups.push({ field, inList: true, values: [value] });
  } else if (op === 'ARRAY_CONTAINS_ANY') {
    lookups.push({ field, inList: true, values });
  }
}

function compileFilter(filter: WireFilter): Test {
  if (filter.compositeFilter) {
    const tests = filter.compositeFilter.filters.map(compileFilter);
    return filter.compositeFilter.op === 'OR'
      ? (document) => tests.some((test) => test(document))
      : (document) => tests.every((test) => test(document));
  }
  if (filter.unaryFilter) {
    const { field, op } = filter.unaryFilter;
    const value = op.endsWith('NAN') ? { doubleValue: 'NaN' } : NULL;
    return compileComparison(field.fieldPath, op.startsWith('IS_NOT') ? 'NOT_EQUAL' : 'EQUAL', value);
  }
  if (!filter.fieldFilter) throw new DocumentError('INVALID_ARGUMENT', 'A filter is malformed.');
  const { field, op, value } = filter.fieldFilter;
  return compileComparison(field.fieldPath, op, valueOf(field.fieldPath, value));
}

const ORDERED: Record<string, (difference: number) => boolean> = {
  EQUAL: (difference) => difference === 0,
  LESS_THAN: (difference) => difference < 0,
  LESS_THAN_OR_EQUAL: (difference) => difference <= 0,
  GREATER_THAN: (difference) => difference > 0,
  GREATER_THAN_OR_EQUAL: (difference) => difference >= 0,
};

function compileComparison(fieldPath: string, op: string, value: Value): Test {
  const read = reader(fieldPath);
  const ordered = ORDERED[op];
  if (ordered) {
    const type = typeOrder(value);
    return (document) => {
      const own = read(document);
      return own !== undefined && typeOrder(own) === type && ordered(compareValues(own, value));
    };
  }
  const print = fingerprint(value);
  const prints = new Set((value.arrayValue?.values ?? []).map(fingerprint));
  const isListed = (own: Value) => prints.has(fingerprint(own));
  const hasNull = isListed(NULL);
  const present = (own: Value | undefined): own is Value => own !== undefined && !('nullValue' in own);
  const tests: Record<string, (own: Value | undefined) => boolean> = {
    NOT_EQUAL: (own) => present(own) && compareValues(own, value) !== 0,
    IN: (own) => own !== undefined && isListed(own),
    NOT_IN: (own) => !hasNull && present(own) && !isListed(own),
    ARRAY_CONTAINS: (own) => (own?.arrayValue?.values ?? []).some((item) => fingerprint(item) === print),
    ARRAY_CONTAINS_ANY: (own) => (own?.arrayValue?.values ?? []).some(isListed),
  };
  const test = tests[op];
  if (!test) throw new DocumentError('INVALID_ARGUMENT', `The filter "${op}" is unknown.`);
  return (document) => test(read(document));
}
