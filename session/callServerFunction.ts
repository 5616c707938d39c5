import { FirebaseError } from 'firebase/app';
import { Timestamp } from 'firebase/firestore';
import { httpsCallable } from 'firebase/functions';
import { functions } from '@/session/backend';
import { codeOf } from '@/session/errors';
import { noteOwnWrite } from '@/session/followedRecords';
import { renewToken } from '@/session/token';
import { rememberUnheard } from '@/session/unheardSteps';
import { isSame } from '@/values/isSame';

/** The client library adds the HTTP status to the server's sentence: "Only a super administrator can do this. [403]". */
const HTTP_STATUS = / \[\d+\]$/;

/** When the server doesn't answer, the client library's message is only its own code: "internal". */
const UNANSWERED = ['functions/internal', 'functions/deadline-exceeded'];

/** Calls a server function. The error of a refusal has the sentence that the server wrote for the user. */
export async function callServerFunction<Answer>(name: string, input: object = {}): Promise<Answer> {
  await renewToken();
  try {
    const { data } = await httpsCallable(functions, name)(input);
    return reviveTimes(data) as Answer;
  } catch (error) {
    if (error instanceof FirebaseError) {
      error.message = UNANSWERED.includes(error.code)
        ? 'The server could not answer right now. Please try again.'
        : error.message.replace(HTTP_STATUS, '');
    }
    throw error;
  }
}

/** The same for a function that stores something. The pages behind this one then load again on return. */
export async function callToChange<Answer>(name: string, input: object): Promise<Answer> {
  try {
    return await callServerFunction<Answer>(name, input);
  } finally {
    noteOwnWrite();
  }
}

/** What a call has made although its answer was lost. */
export interface Made<Input, Answer> {
  id: string;
  /** Those entries of the input, as they are stored, that can still be corrected. */
  entries: Partial<Input>;
  /** What the lost answer said. */
  answer: Answer;
}

/** The inputs of calls that weren't answered, by function and e-mail address. */
const unanswered = rememberUnheard<object>();

/**
 * Calls a server function that makes something new for an e-mail address. After a lost answer, the next call first looks
 * for what may have been made. If its input is the same, that is the answer. If only entries differ that can still be
 * corrected, the function corrects them.
 */
export async function callToMake<Input extends { email: string }, Answer>(
  name: string,
  input: Input,
  findMade: () => Promise<Made<Input, Answer> | undefined>,
): Promise<Answer> {
  const call = `${name} ${input.email}`;
  const made = unanswered.find(call, () => true) ? await findMade() : undefined;
  const madeFrom = made && unanswered.find(call, (sent) => isSame({ ...sent, ...made.entries }, sent));
  if (madeFrom && isSame(madeFrom, input)) {
    unanswered.forget(call);
    return made.answer;
  }
  const corrects = madeFrom && isSame({ ...input, ...made.entries }, madeFrom) ? made.id : undefined;
  try {
    const answer = await callToChange<Answer>(name, { ...input, ...(corrects && { corrects }) });
    unanswered.forget(call);
    return answer;
  } catch (error) {
    if (UNANSWERED.includes(codeOf(error))) unanswered.add(call, input);
    throw error;
  }
}

/**
 * Turns the times of an answer back into times. In JSON they are `{ seconds, nanoseconds }`, but screens sort by them
 * and write them back. The answer is changed in place: a company's records take megabytes, and a copy would block the
 * screen.
 */
function reviveTimes(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (isTime(value)) return new Timestamp(value.seconds, value.nanoseconds);
  const fields = value as Record<string, unknown>;
  for (const key of Object.keys(fields)) {
    const field = fields[key];
    if (typeof field === 'object' && field !== null) fields[key] = reviveTimes(field);
  }
  return value;
}

function isTime(value: {
  seconds?: unknown;
  nanoseconds?: unknown;
}): value is { seconds: number; nanoseconds: number } {
  return (
    typeof value.seconds === 'number' &&
    typeof value.nanoseconds === 'number' &&
    Object.keys(value).length === 2
  );
}
