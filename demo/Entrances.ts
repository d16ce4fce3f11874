import {
  createServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  ServerResponse,
} from 'node:http';
import { createServer as createSecureServer, Server as SecureServer } from 'node:https';
import { type AddressInfo, createServer as createListener, type Socket } from 'node:net';
import { type Certificate, createCertificate } from './certificate';
import { reachableHost } from './reachableHost';
import { SlowRoad } from './roads/SlowRoad';
import type { Protocol, Road } from './steering';

/** The first byte of a client that wants to speak TLS. */
const TLS_GREETING = 0x16;

type OnRequest = (incoming: IncomingMessage, response: ServerResponse, road: Road) => void;

type Entrance = {
  listener: ReturnType<typeof createListener>;
  /** They never listen: each connection is handed to one of them. */
  servers: Map<Protocol, Server>;
  protocol: Protocol;
  connections: Set<Socket>;
  isShut: boolean;
  /** What stands before it. */
  road: Road;
  slowRoad?: SlowRoad;
};

/** The addresses at which one demo web service answers. */
export class Entrances {
  /** Under which it is asked, such as "video/": every address ends with it. */
  directory = '';
  readonly #open = new Map<string, Entrance>();
  readonly #onRequest: OnRequest;
  #certificate: Certificate | undefined;
  #isOffline = false;

  /** @param onRequest also gets the requests for a WebSocket */
  constructor(onRequest: OnRequest) {
    this.#onRequest = onRequest;
  }

  /**
   * Opens one more, and gives its address, which ends in "/". Port 0 takes any free one.
   * @param isShut only takes the port: nobody is let in there
   */
  async open(protocol: Protocol = 'http', port = 0, host = '127.0.0.1', isShut = false): Promise<string> {
    const listener = createListener({ noDelay: true });
    const entrance: Entrance = {
      listener,
      servers: new Map(),
      protocol,
      connections: new Set(),
      isShut,
      road: {},
    };
    listener.on('connection', (connection) => void this.#letIn(connection, entrance));
    await new Promise<void>((resolve, reject) => {
      listener.once('error', reject).listen(port, host, resolve);
    });
    const { address, port: taken } = listener.address() as AddressInfo;
    const url = `${protocol}://${reachableHost(address)}:${taken}/${this.directory}`;
    this.#open.set(url, entrance);
    return url;
  }

  async close(url: string): Promise<void> {
    const entrance = this.#open.get(url);
    this.#open.delete(url);
    await new Promise((resolve) => {
      if (!entrance) return resolve(undefined);
      entrance.listener.close(resolve);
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

  /** Puts something else between clients and an address. */
  setRoad(url: string, road: Road): void {
    const entrance = this.#open.get(url);
    if (!entrance) return;
    entrance.road = road;
    entrance.slowRoad = road.speed ? new SlowRoad(road.speed) : undefined;
    cut(entrance);
  }

  /** Shows this certificate instead of one of its own making. */
  setCertificate(certificate: Certificate): void {
    this.#certificate = certificate;
    for (const { servers } of this.#open.values()) {
      const server = servers.get('https');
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

  async #letIn(connection: Socket, entrance: Entrance): Promise<void> {
    const { connections, isShut, road, slowRoad, protocol } = entrance;
    connections.add(connection);
    connection.once('close', () => connections.delete(connection));
    connection.on('error', ignoreEnd);
    if (this.#isOffline || isShut) {
      connection.destroy();
      return;
    }
    if (road.isSilent) {
      connection.resume(); // only who reads learns that the client has left
      return;
    }
    const arrived = slowRoad ? await slowRoad.lead(connection) : connection;
    const spoken = road.leadsToHttps ? await recognizeProtocol(arrived) : protocol;
    if (!arrived.destroyed) this.#serverOf(entrance, spoken).emit('connection', arrived);
  }

  /** The one that speaks this protocol at an entrance. */
  #serverOf(entrance: Entrance, protocol: Protocol): Server {
    const known = entrance.servers.get(protocol);
    if (known) return known;
    const receive: RequestListener = (incoming, response) =>
      this.#onRequest(incoming, response, entrance.road);
    const server = this.#createServer(protocol, receive);
    server.on('upgrade', (incoming) => receive(incoming, responseToUpgrade(incoming)));
    entrance.servers.set(protocol, server);
    return server;
  }

  #createServer(protocol: Protocol, onRequest: RequestListener): Server {
    if (protocol === 'http') return createServer(onRequest);
    this.#certificate ??= createCertificate();
    return createSecureServer(this.#certificate, onRequest);
  }
}

/** By the first byte that a client says. */
async function recognizeProtocol(connection: Socket): Promise<Protocol> {
  await new Promise((resolve) => connection.once('readable', resolve));
  const beginning: Buffer | null = connection.read();
  if (beginning) connection.unshift(beginning);
  return beginning?.[0] === TLS_GREETING ? 'https' : 'http';
}

/** A client may leave at any time, also before anybody speaks with it. */
const ignoreEnd = () => {};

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
