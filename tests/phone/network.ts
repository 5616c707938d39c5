import { once } from 'node:events';
import { Agent, type ClientRequest, type IncomingMessage, request } from 'node:http';

const agent = new Agent({ keepAlive: true });

export interface Query {
  method: string;
  url: string;
  headers: Record<string, string>;
}

/** Sends a request. `begin` gets it first, so that it can be aborted. */
export async function sendRequest(
  { url, ...options }: Query,
  body: Uint8Array | null,
  begin: (sent: ClientRequest) => void,
): Promise<IncomingMessage> {
  const sent = request(url, { ...options, agent });
  begin(sent);
  sent.end(body ?? undefined);
  const [answer] = (await once(sent, 'response')) as [IncomingMessage];
  return answer;
}
