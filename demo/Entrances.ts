import {
  createServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  ServerResponse,
} from 'node:http';
import { createServer as createSecureServer, Server as SecureServer } from 'node:https';
import { type AddressInfo, isIPv6, type Socket } from 'node:net';
import { type Certificate, createCertificate } from './certificate';
import type { Protocol } from './steering';

/** A server forgets the connections that have asked for a WebSocket, so all of them are kept beside it. */
type Entrance = { server: Server; connections: Set<Socket>; isShut: boolean };

/** The addresses at which one demo web service answers. */
export class Entrances {
  /** Under which it is asked, such as "video/": every address ends with it. */
  directory = '';
  readonly #open = new Map<string, Entrance>();
  readonly #onRequest: RequestListener;
  #certificate: Certificate | undefined;
  #isOffline = false;

  /** @param onRequest also gets the requests for a WebSocket */
  constructor(onRequest: RequestListener) {
    this.#onRequest = onRequest;
  }

  /**
   * Opens one more, and gives its address, which ends in "/". Port 0 takes any free one.
   * @param isShut only takes the port: nobody is let in there
   */
  async open(protocol: Protocol = 'http', port = 0, host = '127.0.0.1', isShut = false): Promise<string> {
    const server = this.#createServer(protocol);
    const entrance: Entrance = { server, connections: new Set(), isShut };
    server.on('connection', (connection) => this.#letIn(connection, entrance));
    server.on('upgrade', (incoming) => this.#onRequest(incoming, responseToUpgrade(incoming)));
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject).listen(port, host, resolve);
    });
    const { address, port: taken } = server.address() as AddressInfo;
    const url = `${protocol}://${isIPv6(address) ? `[${address}]` : address}:${taken}/${this.directory}`;
    this.#open.set(url, entrance);
    return url;
  }

  async close(url: string): Promise<void> {
    const entrance = this.#open.get(url);
    this.#open.delete(url);
    await new Promise((resolve) => {
      if (!entrance) return resolve(undefined);
      entrance.server.close(resolve);
      cut(entrance);
    });
  }

  /** Lets nobody in at an address any more, or everybody again. Its port stays taken. */
  shut(url: string, isShut: boolean): void {
    const entrance = this.#open.get(url);
    if (!entrance) return;
    entrance.isShut = isShut;
    if (isShut) cut(entrance);
  }

  /** Shows this certificate instead of one of its own making. */
  setCertificate(certificate: Certificate): void {
    this.#certificate = certificate;
    for (const { server } of this.#open.values()) {
      if (server instanceof SecureServer) server.setSecureContext(certificate);
    }
  }

  async closeAll(): Promise<void> {
    await Promise.all([...this.#open.keys()].map((url) => this.close(url)));
  }

  /** Closes every connection; new ones are let in. */
  cutConnections(): void {
    for (const entrance of this.#open.values()) cut(entrance);
  }

  /** The ports stay taken, so that the addresses are the same afterwards. */
  setOffline(isOffline: boolean): void {
    this.#isOffline = isOffline;
    if (isOffline) this.cutConnections();
  }

  #letIn(connection: Socket, { connections, isShut }: Entrance): void {
    connections.add(connection);
    connection.once('close', () => connections.delete(connection));
    if (this.#isOffline || isShut) connection.destroy();
  }

  #createServer(protocol: Protocol): Server {
    if (protocol === 'http') return createServer(this.#onRequest);
    this.#certificate ??= createCertificate();
    return createSecureServer(this.#certificate, this.#onRequest);
  }
}

function cut({ connections }: Entrance): void {
  for (const connection of connections) connection.destroy();
}

/** A server leaves an upgrade with its bare connection. With a response, it can be answered like any request. */
function responseToUpgrade(incoming: IncomingMessage): ServerResponse {
  const { socket } = incoming;
  const response = new ServerResponse(incoming);
  response.shouldKeepAlive = false;
  response.assignSocket(socket);
  response.once('finish', () => socket.destroySoon());
  socket.on('error', () => socket.destroy());
  socket.once('end', () => socket.destroySoon());
  socket.resume(); // only who reads learns that the client has left
  return response;
}
