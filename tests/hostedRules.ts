import { readFileSync } from 'node:fs';
import type { Caller } from '@/backend/access/rules';
import { toValueFields } from '@/backend/database/values';
import type { Fields } from '@/backend/records';
import { connectToFirestoreEmulator } from '@/tests/firestoreEmulator';

/** Runs the access rules of hosted projects on Google's emulator. Each test file needs another `project`. */
export async function startHostedRules(project: string) {
  const rules = readFileSync('hosted/firestore.rules', 'utf8');
  const emulator = await connectToFirestoreEmulator(rules, project);
  return {
    /** Stores records without checking the rules. */
    put: (records: Record<string, Fields>) =>
      emulator.store(
        Object.entries(records).map(([path, data]) => {
          const after = { path, fields: toValueFields(data, ''), created: 0, updated: 0 };
          return { path, before: null, after, version: 0, time: 0 };
        }),
      ),
    mayGet: async (caller: Caller, path: string) => !(await emulator.tryGet(caller, path)),
    /** Whether the caller may create the record, or change these fields of it. Like the app, this also sets `updatedAt`. */
    mayWrite: async (caller: Caller, path: string, data: Fields) => {
      const fields = toValueFields(data, '');
      const mask = Object.keys(fields).map((name) => [name]);
      const transforms = [{ path: ['updatedAt'], kind: 'time' as const, values: [] }];
      return !(await emulator.tryCommit(caller, [{ path, kind: 'set', fields, mask, transforms }]));
    },
  };
}
