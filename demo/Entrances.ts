import { createServer, type RequestListener, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { type Certificate, createCertificate } from './certificate';
import type { Protocol } from './steering';

/** The addresses at which one demo web service answers. */
export class Entrances {
  readonly #open = new Map<string, Server>();
  readonly #onRequest: RequestListener;
  #certificate: Certificate | undefined;

  constructor(onRequest: RequestListener) {
    this.#onRequest = onRequest;
  }

  /** Opens one more, and gives its address, which ends in "/". Port 0 takes any free one. */
  async open(protocol: Protocol = 'http', port = 0, host = '127.0.0.1'): Promise<string> {
    const server = this.#createServer(protocol);
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject).listen(port, host, resolve);
    });
    const { address, port: taken } = server.address() as AddressInfo;
    const url = `${protocol}://${address}:${taken}/`;
    this.#open.set(url, server);
    return url;
  }

  async close(url: string): Promise<void> {
    const server = this.#open.get(url);
    this.#open.delete(url);
    await new Promise((resolve) => {
      if (!server) return resolve(undefined);
      server.close(resolve);
      server.closeAllConnections();
    });
  }

  async closeAll(): Promise<void> {
    await Promise.all([...this.#open.keys()].map((url) => this.close(url)));
  }

  /** Closes every connection; new ones are let in. */
  cutConnections(): void {
    for (const server of this.#open.values()) server.closeAllConnections();
  }

  #createServer(protocol: Protocol): Server {
    if (protocol === 'http') return createServer(this.#onRequest);
    this.#certificate ??= createCertificate();
    return createSecureServer(this.#certificate, this.#onRequest);
  }
}
