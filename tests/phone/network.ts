import { once } from 'node:events';
import { Agent, type ClientRequest, type IncomingMessage, request } from 'node:http';

const agent = new Agent({ keepAlive: true });

export interface Query {
  method: string;
  url: string;
  headers: Record<string, string>;
}

/** Sends a request, and passes it to `onStart` first, so that the caller can abort it. */
export async function sendRequest(
  { url, ...options }: Query,
  body: Uint8Array | null,
  onStart: (sent: ClientRequest) => void,
): Promise<IncomingMessage> {
  const sent = request(url, { ...options, agent });
  onStart(sent);
  sent.end(body ?? undefined);
  const [response] = (await once(sent, 'response')) as [IncomingMessage];
  return response;
}
