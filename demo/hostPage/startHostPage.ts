import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, posix } from 'node:path';
import { reachableHost } from '../reachableHost';

const types: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
};

export type HostPage = { readonly url: string; stop(): void };

/**
 * Serves the page of another product, which shows the video of a web service. It has a port and so an origin of its own.
 *
 * @param service the address of the web service, which ends in "/"
 * @param port 0 takes any free one; one that is taken leads to the next
 */
export async function startHostPage(service: string, port = 0, host = '127.0.0.1'): Promise<HostPage> {
  const server = createServer(async ({ url = '/' }, response) => {
    const name = posix.basename(url.replace(/[?#].*/, '')) || 'index.html';
    const type = types[extname(name)];
    const content =
      type && (await readFile(new URL(`pages/${name}`, import.meta.url), 'utf8').catch(() => undefined));
    if (content === undefined || type === undefined) response.writeHead(404).end();
    else response.writeHead(200, { 'Content-Type': type }).end(content.replaceAll('{{service}}', service));
  });
  try {
    server.listen(port, host);
    await once(server, 'listening');
  } catch (error) {
    if (!(error instanceof Error && 'code' in error && error.code === 'EADDRINUSE')) throw error;
    return startHostPage(service, port + 1, host);
  }
  const { address, port: taken } = server.address() as AddressInfo;
  return {
    url: `http://${reachableHost(address)}:${taken}/`,
    stop() {
      server.close();
      server.closeAllConnections();
    },
  };
}
