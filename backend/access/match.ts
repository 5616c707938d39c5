/**
 * Returns the rules whose pattern matches the path, and the ids in the path, keyed by `{placeholder}`. Returns null if no pattern
 * matches, which means that access is denied. The patterns of one table must not overlap, because only the first match counts.
 */
export function findRules<R>(table: Record<string, R>, path: string) {
  // SQLite truncates strings at a NUL and replaces lone surrogates, so the path could turn into another record's path.
  if (/[\0\p{Surrogate}]/u.test(path)) return null;
  const segments = path.split('/');
  for (const { parts, rules } of compile(table)) {
    if (parts.length !== segments.length) continue;
    const ids: Record<string, string> = {};
    const isMatch = parts.every((part, index) => {
      const segment = segments[index] ?? '';
      if (!part.id) return part.text === segment;
      ids[part.id] = segment;
      // If the path is ever used on disk, `.` or `..` could lead out of the data folder.
      return !['', '.', '..'].includes(segment);
    });
    if (isMatch) return { rules, ids };
  }
  return null;
}

interface Compiled {
  parts: { text: string; id?: string }[];
  rules: unknown;
}

const compiled = new WeakMap<object, Compiled[]>();

function compile<R>(table: Record<string, R>) {
  let patterns = compiled.get(table);
  if (!patterns) {
    patterns = Object.entries(table).map(([pattern, rules]) => ({
      parts: pattern.split('/').map((text) => ({ text, id: /^\{(.+)\}$/.exec(text)?.[1] })),
      rules,
    }));
    compiled.set(table, patterns);
  }
  return patterns as (Compiled & { rules: R })[];
}
