import { urls } from '../www/scripts/api-v2/head/urls';
import type { DemoRequest } from './http';
import { commandOf } from './ptzCommands';
import type { Sessions } from './Sessions';
import type { Answer, SteeredRequests } from './steering';

type Held = { request: DemoRequest; proceed: () => void };

/** What requests get instead of an answer at once and by itself. `RequestSteering` explains the orders. */
type Order = {
  /** Each a text such as "path=login.web" or "recorder=1"; they hold for a request all together. */
  conditions: string[];
  answers?: Answer[];
  /** It ends with the last of its answers. */
  isPassing?: boolean;
  delay?: number;
  held?: Held[];
  /** `next` seizes the next request, which then waits here with its answer. */
  seized?: 'next' | Held;
};

const conditionsOf = (which: SteeredRequests): string[] =>
  Object.entries(typeof which === 'string' ? { path: which } : which).map((condition) => condition.join('='));

const EVERY_PATH = 'path=*';

/** An order for every path gives way to any other. */
const closenessOf = ({ conditions }: Order) =>
  conditions.filter((condition) => condition !== EVERY_PATH).length;

/** Most requests of some paths name no action: their method and parameters tell it. */
export function actionOf({ path, method, data }: Pick<DemoRequest, 'path' | 'method' | 'data'>): string {
  const named = data.get('action');
  if (named !== null) return named;
  switch (path) {
    case urls.audio:
      if (method === 'POST') return 'talk';
      return data.has('a') ? 'listen' : 'list';
    case urls.map:
      return data.has('map') ? 'picture' : 'list';
    case urls.ptz:
      return commandOf(data)?.kind ?? 'list';
    case urls.digitalPtz:
      if (method === 'POST') return 'show';
      if (!data.has('ptz')) return 'make';
      return data.has('dir') ? 'canMove' : 'read';
    case urls.videoexport:
      if (data.has('export')) return 'status';
      return data.has('s') ? 'start' : 'list';
    default:
      return '';
  }
}

const includesAll = (all: readonly string[], some: readonly string[]) =>
  some.every((one) => all.includes(one));

/** The orders that tests have given, for paths or for some of their requests. */
export class SteeredPaths {
  readonly #sessions: Sessions;
  /** Those that fit the fewest requests first: they decide. */
  #orders: Order[] = [];

  constructor(sessions: Sessions) {
    this.#sessions = sessions;
  }

  answer(which: SteeredRequests, answers: Answer[]): void {
    this.#give(which, { answers });
  }

  answerOne(which: SteeredRequests, answer: Answer): void {
    this.#give(which, { answers: [answer], isPassing: true });
  }

  delay(which: SteeredRequests, milliseconds: number): void {
    this.#give(which, { delay: milliseconds });
  }

  hold(which: SteeredRequests): void {
    this.#give(which, { held: [] });
  }

  release(which: SteeredRequests): void {
    const wanted = conditionsOf(which);
    const released = this.#orders.filter(({ conditions }) => includesAll(conditions, wanted));
    this.#orders = this.#orders.filter((order) => !released.includes(order));
    for (const { held = [], seized } of released) {
      for (const { proceed } of held) proceed();
      if (typeof seized === 'object') seized.proceed();
    }
  }

  releaseOne(which: SteeredRequests): void {
    const wanted = conditionsOf(which);
    for (const order of this.#orders) {
      const { conditions, held = [], seized } = order;
      if (!includesAll(conditions, wanted)) continue;
      if (typeof seized === 'object') {
        this.#orders = this.#orders.filter((other) => other !== order);
        seized.proceed();
        break;
      }
      // Nobody waits any more for those whose client has left.
      while (held[0]?.request.incoming.socket.destroyed) held.shift();
      if (held.length === 0) continue;
      held.shift()?.proceed();
      break;
    }
  }

  seizeOne(which: SteeredRequests): void {
    this.#give(which, { seized: 'next' });
  }

  async wait(request: DemoRequest): Promise<void> {
    const held = this.#find(request, 'held')?.held;
    if (held) await new Promise<void>((proceed) => held.push({ request, proceed }));
    const delay = this.#find(request, 'delay')?.delay;
    if (delay) await new Promise((proceed) => setTimeout(proceed, delay));
  }

  /** What has been answered may have to wait for its release. */
  async keepAnswer(request: DemoRequest): Promise<void> {
    const facts = this.#factsOf(request);
    const order = this.#orders.find(
      ({ seized, conditions }) => seized === 'next' && includesAll(facts, conditions),
    );
    if (!order) return;
    await new Promise<void>((proceed) => {
      order.seized = { request, proceed };
    });
  }

  nextAnswer(request: DemoRequest): Answer | undefined {
    const order = this.#find(request, 'answers');
    if (order?.isPassing) this.#orders = this.#orders.filter((other) => other !== order);
    return order?.answers && order.answers.length > 1 ? order.answers.shift() : order?.answers?.[0];
  }

  /** What the next answer does to its lists. It stays the next one. */
  listsIn(request: DemoRequest): Answer['lists'] {
    return this.#find(request, 'answers')?.answers?.[0]?.lists;
  }

  /** The newest of several orders comes first, unless an earlier one is closer. */
  #give(which: SteeredRequests, order: Omit<Order, 'conditions'>): void {
    const given = { ...order, conditions: conditionsOf(which) };
    this.#orders = [given, ...this.#orders].sort((one, other) => closenessOf(other) - closenessOf(one));
  }

  #find(request: DemoRequest, kind: 'answers' | 'delay' | 'held'): Order | undefined {
    const facts = this.#factsOf(request);
    return this.#orders.find((order) => order[kind] !== undefined && includesAll(facts, order.conditions));
  }

  /** All conditions that a request fulfils. */
  #factsOf(request: DemoRequest): string[] {
    const { path, method, data } = request;
    return [
      EVERY_PATH,
      `path=${path}`,
      `path=${path.slice(0, path.lastIndexOf('/') + 1)}*`,
      `method=${method}`,
      ...data.getAll('s').map((s) => `recorder=${this.#sessions.recorderOf(s) ?? s}`),
      ...data.getAll('camera').map((camera) => `camera=${camera}`),
      ...data.getAll('device').map((device) => `device=${device}`),
      `action=${actionOf(request)}`,
      ...[...data.keys()].map((name) => `parameter=${name}`),
    ];
  }
}
