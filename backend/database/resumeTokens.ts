import { createHmac } from 'node:crypto';

/** Enough that nobody hits upon one, and short: a client may have hundreds of targets. */
const MARK_LENGTH = 12;

/**
 * A client that comes back with its last token is only told what has changed since. The token counts for the person and
 * the targets that it was given to; anybody else gets his whole result.
 */
export function createResumeTokens(secret: Buffer) {
  const key = createHmac('sha256', secret).update('resume tokens').digest();
  const sign = (text: string) =>
    createHmac('sha256', key).update(text).digest('base64url').slice(0, MARK_LENGTH);
  return {
    markOf: (uid: string | undefined, target: unknown) => sign(JSON.stringify([uid ?? null, target])),
    give(version: number, marks: string[]) {
      const text = [version, ...marks].join(' ');
      return Buffer.from(`${text} ${sign(text)}`).toString('base64');
    },
    /** Null when the token wasn't given for that mark. */
    versionOf(token: unknown, mark: string): number | null {
      const [version, ...marks] = Buffer.from(String(token), 'base64').toString().split(' ');
      const signature = marks.pop();
      const isOwn = signature === sign([version, ...marks].join(' ')) && marks.includes(mark);
      return isOwn ? Number(version) : null;
    },
  };
}

export type ResumeTokens = ReturnType<typeof createResumeTokens>;
