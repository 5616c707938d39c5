import { isDeepStrictEqual } from 'node:util';
import type { Caller } from '@/backend/access/rules';

/** Gets one line for each request that the rules deny. */
export type DenialLog = (line: string) => void;

/** What was asked for in vain, and by whom. */
export interface Denial {
  caller: Caller | null;
  operation: 'get' | 'list' | 'create' | 'update' | 'delete' | 'read' | 'upload';
  path: string;
  /** Names only: a value may be secret. */
  fields?: readonly string[];
}

const MAX_LINE = 4000;

/** Clients choose the names, so nothing in them may begin a line of its own. */
export function describeDenial({ caller, operation, path, fields = [] }: Denial): string {
  const named = fields.length > 0 ? ` (${fields.join(', ')})` : '';
  const line = `Refused to ${caller?.uid ?? 'nobody signed in'}: ${operation} ${path}${named}`;
  return line.slice(0, MAX_LINE).replace(/[\p{Cc}\p{Zl}\p{Zp}]/gu, '?');
}

export function listChanged(before: object = {}, after: object = {}): string[] {
  const [was, is] = [before, after] as Record<string, unknown>[];
  return Object.keys({ ...was, ...is }).filter((field) => !isDeepStrictEqual(was?.[field], is?.[field]));
}
