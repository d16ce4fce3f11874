import type { IncomingMessage, ServerResponse } from 'node:http';
import { allowOrigin } from './allowOrigin';
import { picturesOpened } from './cameraPictures';
import { Entrances } from './Entrances';
import { callbackOf, type DemoReply, type DemoRequest, type Route, readRequest, send } from './http';
import { sendFile } from './pages/routes';
import { notifyClients } from './pushNetwork/notifyClients';
import { Refusal } from './Refusal';
import { RequestLog } from './RequestLog';
import { answerOnTheWay } from './roads/answerOnTheWay';
import { createRoutes } from './routes';
import { Site } from './Site';
import { SteeredPaths } from './SteeredPaths';
import { LOCKED } from './site/recorders';
import { spoilLists } from './spoilLists';
import { steer } from './steer';
import type { Answer, DemoOptions, RecorderName, Road, Steering } from './steering';

/** A web service with recorders behind it, as far as a client can tell, and all that steers it. */
export type DemoService = DemoServer & Steering;

class DemoServer {
  readonly #entrances = new Entrances((incoming, response, road) => this.#receive(incoming, response, road));
  readonly #site: Site;
  readonly #routes: ReadonlyMap<string, Route>;
  readonly #paths: SteeredPaths;
  readonly #anyOrigin: boolean;
  readonly #stopNotifying: () => void;
  readonly #log = new RequestLog();

  private constructor(options: DemoOptions) {
    this.#anyOrigin = options.anyOrigin ?? false;
    this.#entrances.directory = options.directory ?? '';
    this.#site = new Site(this.#entrances, options);
    this.#routes = createRoutes(this.#site);
    this.#paths = new SteeredPaths(this.#site.sessions);
    this.#site.broker.spoil = (request, body) => {
      const lists = this.#paths.listsIn(request);
      return lists ? spoilLists(body, lists) : body;
    };
    this.#stopNotifying = notifyClients(this.#site);
  }

  /** Starts a web service of its own, on a port of its own. */
  static async start(options: DemoOptions = {}): Promise<DemoService> {
    const { recorders = ['depot'], hangingRecorders = 0 } = options;
    const isLocked = recorders.every((name) => LOCKED.includes(name));
    const hanging = Array<RecorderName>(hangingRecorders).fill(isLocked ? 'boathouse' : 'warehouse');
    const server = new DemoServer({ ...options, recorders: [...recorders, ...hanging] });
    const { configuration } = server.#site;
    for (const { id } of server.#site.recorders.slice(recorders.length))
      server.#paths.hold({ path: '*', recorder: id });
    await configuration.ports.open(options.protocol, options.port, options.host);
    if (options.road) server.#entrances.setRoad(server.url, options.road);
    configuration.log.note('INFO', 'The web service has started.');
    return Object.assign(server, steer(server.#site, server.#paths, server.#log));
  }

  /** The address that a client is given; ends in "/". A restart may change it. */
  get url(): string {
    return this.#site.configuration.ports.address;
  }

  async stop(): Promise<void> {
    this.#site.configuration.restarts.cancel();
    this.#stopNotifying();
    this.#site.naturalEvents.stop();
    await Promise.all([this.#entrances.closeAll(), this.#site.broker.close(), picturesOpened()]);
  }

  async #receive(incoming: IncomingMessage, response: ServerResponse, road: Road): Promise<void> {
    try {
      const request = await readRequest(incoming, this.#entrances.directory);
      await this.#respond(request, response, answerOnTheWay(road, request));
    } catch (error) {
      // A client that left, or sent too much, is no fault of this program.
      if (!incoming.errored) console.error('A request was dropped:', error);
      response.destroy();
    }
  }

  /** @param onTheWay what the client gets in place of an answer, from whatever stands in between */
  async #respond(request: DemoRequest, response: ServerResponse, onTheWay?: Answer): Promise<void> {
    if (request.incoming.method === 'OPTIONS' && (this.#anyOrigin || !onTheWay)) {
      if (this.#isOpenToAnyOrigin(request)) allowOrigin(request, response);
      response.writeHead(204).end();
      return;
    }
    this.#site.secrets.rememberPasswords(request);
    const entry = this.#log.note(request);
    const giveUp = () => {
      entry.isGivenUp = true;
    };
    response.once('close', giveUp);
    const end = () => {
      entry.endedAt ??= Date.now();
    };
    response.once('finish', end).once('close', end); // the first comes before the client can ask anew
    await this.#paths.wait(request);
    const answer = onTheWay ? { ...onTheWay, isFromProxy: true } : await this.#steeredAnswer(request);
    await this.#paths.keepAnswer(request);
    if (response.destroyed) return; // the client didn't wait, and a stream would never end
    if ('stream' in answer || answer.fault !== 'silence') response.off('close', giveUp);
    if (this.#isOpenToAnyOrigin(request, answer)) allowOrigin(request, response);
    if ('stream' in answer) answer.stream(response);
    else send(response, request, answer);
  }

  /** Files are not: those of a development server are its whole folder of sources. Nor is what a proxy answers. */
  #isOpenToAnyOrigin({ path }: DemoRequest, answer: DemoReply = {}): boolean {
    if (this.#anyOrigin) return true;
    const isFromProxy = 'isFromProxy' in answer && answer.isFromProxy;
    return !isFromProxy && !this.#site.isBefore('7.6') && this.#findOperation(path) !== undefined;
  }

  async #steeredAnswer(request: DemoRequest): Promise<DemoReply> {
    const given = this.#paths.nextAnswer(request);
    if (!given) return this.#answer(request);
    const isHalfOfOwn = given.fault === 'cut' && given.body === undefined;
    if (!isHalfOfOwn && !given.isCarriedOut && !given.lists) return given;
    const own = await this.#answer(request);
    if (given.lists) return 'stream' in own ? own : { ...own, body: spoilLists(own.body, given.lists) };
    if (!isHalfOfOwn) return given;
    return 'stream' in own ? { fault: 'drop' } : { ...own, ...given, body: own.body }; // a stream has no half
  }

  async #answer(request: DemoRequest): Promise<DemoReply> {
    const { log } = this.#site.configuration;
    const asked = `${request.method} ${request.path.replace(/\/.*/, '')}`; // what follows may be a client's id
    try {
      const reply = await this.#route(request);
      log.note(request.method === 'GET' ? 'DEBUG' : 'INFO', asked);
      return reply;
    } catch (error) {
      if (error instanceof Refusal) {
        const { message, status, errorCode } = error;
        log.note('WARNING', `${asked} was refused`);
        const errorText = this.#site.repeatsSessions ? [message, ...sessionsIn(request)].join(' ') : message;
        return { status, body: { success: false, errorText, errorCode } };
      }
      log.note('ERROR', `${asked} has failed`);
      console.error(`${request.path} could not be answered:`, error);
      return { status: 500, body: { success: false, errorText: 'Internal Server Error.' } };
    }
  }

  #route(request: DemoRequest): DemoReply | Promise<DemoReply> {
    if (request.query.has('callback') && !callbackOf(request)) throw new Refusal('No such callback', 400);
    const elsewhere = this.#site.configuration.ports.redirect(request);
    if (elsewhere) return { status: 307, headers: { Location: elsewhere } };
    const operation = this.#findOperation(request.path);
    if (!operation) return sendFile(this.#site.webRoot, request);
    const { route, argument } = operation;
    if (argument === undefined) return this.#site.journal.follow(request, () => route(request));
    return route({ ...request, argument: decodeArgument(argument) });
  }

  /** The route of a path, or that of the path above it, for which the last part is an argument. */
  #findOperation(path: string): { route: Route; argument?: string } | undefined {
    const own = this.#routes.get(path);
    if (own) return { route: own };
    const cut = path.lastIndexOf('/');
    const parent = cut > 0 ? this.#routes.get(path.slice(0, cut)) : undefined;
    return parent && { route: parent, argument: path.slice(cut + 1) };
  }
}

export const DemoService: Pick<typeof DemoServer, 'start'> = DemoServer;

/** A recorder that needs no log-in is named by its id, which is no secret. */
const sessionsIn = ({ data }: DemoRequest): string[] =>
  [...data.getAll('s'), ...data.getAll('search_id')].filter((id) => !/^\d+$/.test(id));

function decodeArgument(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new Refusal(`"${text}" is no name.`, 400);
  }
}
