/**
 * The rules whose pattern fits the path, with the segments that stand in braces. Null means refused. Patterns of one
 * table don't overlap: two that fit the same path would make it unclear who may do what.
 */
export function findRules<R>(table: Record<string, R>, path: string) {
  // The disk keeps neither a name's rest after a NUL nor half a character: it would become somebody else's name.
  if (/[\0\p{Surrogate}]/u.test(path)) return null;
  const segments = path.split('/');
  for (const { parts, rules } of compile(table)) {
    if (parts.length !== segments.length) continue;
    const ids: Record<string, string> = {};
    const fits = parts.every((part, index) => {
      const segment = segments[index] ?? '';
      if (!part.id) return part.text === segment;
      ids[part.id] = segment;
      // The last two could lead out of a folder wherever such a path is used for more than a key.
      return !['', '.', '..'].includes(segment);
    });
    if (fits) return { rules, ids };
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
