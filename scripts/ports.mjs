import { createServer } from 'node:net';

/** The wanted port, or the next one that nobody listens on. */
export async function findFreePort(wanted) {
  for (let port = wanted; port < wanted + 100; port += 1) {
    // oxlint-disable-next-line no-await-in-loop -- the next one is tried only when this one is taken
    if ((await canListen(port, '127.0.0.1')) && (await canListen(port))) return port;
  }
  throw new Error(`No port is free from ${wanted} on.`);
}

function canListen(port, host) {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen({ port, host, exclusive: true }, () => server.close(() => resolve(true)));
  });
}
