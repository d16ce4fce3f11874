import { isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { withoutSilent } from '../../../api-v2/server/withoutSilent';
import { addFarewell } from '../../actions/farewells';
import { UxConstants } from '../../libs/UxConstants';
import { getServerKey, isOwnedBy } from '../../types/StoreUtils';

/** What a web service tells others of this device. One without a name can send, and nobody finds it. */
type Display = { guid: string; name: string; capabilities: readonly number[]; maxPanels: number };

/** How a web service is to know this device now. */
export type Wish = {
  display: Display;
  /** The recorders on which others are to find it. */
  listedOn: readonly KZWEB2.Server[];
  /** Those by which the web service can know it. */
  open: readonly KZWEB2.Server[];
  /** All that are connected, but for silent ones: those are told when they are back. */
  connected: readonly KZWEB2.Server[];
  /** Whether a failure is worth another attempt. */
  isAwake: boolean;
};

/** What a recorder was told last. Without a session it has to be told again. */
type Told = { sessionId: string; display: Display };

type Request = { display: Display; servers: readonly KZWEB2.Server[] };

const hide = (display: Display): Display => ({ ...display, name: '', capabilities: [] });

/**
 * Brings what one web service knows of this device in line with what it is to know: one request at a time, and after each
 * answer it looks again. So nothing overtakes what was asked before, and only the latest wish counts.
 */
export class DisplayRegistration {
  readonly #getWish: () => Wish;
  readonly #told = new Map<KZWEB2.Server, Told>();
  /** Ends with the answer to the last request. */
  #turn: Promise<unknown> = Promise.resolve();
  #state: 'idle' | 'busy' | 'failed' = 'idle';
  #timer: number | undefined;
  #waiting: (() => void)[] = [];

  constructor(getWish: () => Wish) {
    this.#getWish = getWish;
  }

  /** Calls once the web service knows this device, or can't be told. */
  whenKnown(proceed: () => void): void {
    this.#waiting.push(proceed);
    if (this.#state !== 'busy') void this.#align();
  }

  /** Has everything told anew, since the web service has forgotten this device. */
  repeat(): void {
    this.#told.clear();
    this.check();
  }

  /** To be called after every change of the wish. A failure has its own time for the next attempt. */
  check(): void {
    const next = this.#findNext(); // in any case, so that whoever calls it hears of what it depends on
    if (next && this.#state === 'idle') void this.#align();
  }

  /** Withdraws this device from recorders whose log-ins are about to end, and has them wait for that. */
  leave(ownerKey: string): void {
    const left = [...this.#told].filter(
      ([server]) => !ownerKey || isOwnedBy(getServerKey(server), [ownerKey]),
    );
    for (const [server] of left) this.#told.delete(server);
    const named = new Map(left.filter(([, { display }]) => display.name));
    const [told] = named.values();
    if (!told) return;
    const servers = withoutSilent([...named.keys()]).map((server) => server.snapshot());
    const heard = this.#request({ display: hide(told.display), servers });
    // Under a key of its own, the log-out from the recorder itself waits for it, too.
    for (const server of servers) addFarewell(`${getServerKey(server)}|display`, heard);
  }

  async #align(): Promise<void> {
    clearTimeout(this.#timer);
    this.#state = 'busy';
    await this.#turn;
    let next = this.#findNext();
    while (next && (await this.#tell(next))) next = this.#findNext();
    this.#state = next ? 'failed' : 'idle';
    if (next) this.#timer = window.setTimeout(() => this.#retry(), UxConstants.interval.medium);
    for (const proceed of this.#waiting.splice(0)) proceed();
  }

  #retry(): void {
    this.#state = 'idle';
    if (this.#getWish().isAwake) this.check();
  }

  #findNext(): Request | undefined {
    const { display, listedOn, open, connected } = this.#getWish();
    const hidden = hide(display);
    const isNamed = (server: KZWEB2.Server) => Boolean(this.#told.get(server)?.display.name);
    const lacks = (wanted: Display) => (server: KZWEB2.Server) =>
      !isEqual(this.#told.get(server), { sessionId: server.sessionId, display: wanted });
    const isOnlySending = this.#waiting.length > 0 && listedOn.length === 0;
    const requests: Request[] = [
      {
        display: hidden,
        servers: connected.filter((server) => !listedOn.includes(server)).filter(isNamed),
      },
      { display, servers: listedOn.filter(lacks(display)) },
      { display: hidden, servers: isOnlySending ? open.filter(lacks(hidden)) : [] },
    ];
    return requests.find(({ servers }) => servers.length > 0);
  }

  /** An answer that is lost says nothing, so what others may find counts as told until the web service denies it. */
  async #tell(request: Request): Promise<boolean> {
    if (request.servers.some((server) => this.#hasNewSession(server))) this.#doubtOpenRecorders();
    const before = new Map(this.#told);
    const told = new Map(
      request.servers.map((server) => [server, { sessionId: server.sessionId, display: request.display }]),
    );
    for (const [server, record] of told) this.#told.set(server, record);
    const isDone = await this.#request(request);
    if (isDone) return true;
    for (const [server, record] of told) {
      if (this.#told.get(server) !== record) continue; // it has been left meanwhile
      const named = record.display.name ? record : (before.get(server) ?? record);
      this.#told.set(server, { sessionId: '', display: named.display });
    }
    return false;
  }

  #hasNewSession(server: KZWEB2.Server): boolean {
    const { sessionId = '' } = this.#told.get(server) ?? {};
    return sessionId !== '' && sessionId !== server.sessionId;
  }

  /**
   * A new session may mean that the web service has restarted, and forgotten this device. Recorders without a log-in never
   * get one, so they have to be told again with the others.
   */
  #doubtOpenRecorders(): void {
    for (const [server, { display }] of this.#told) {
      if (!server.isLoggedIn()) this.#told.set(server, { sessionId: '', display });
    }
  }

  #request(request: Request): Promise<boolean> {
    const answered = this.#turn.then(() => send(request));
    this.#turn = answered;
    return answered;
  }
}

function send({ display, servers }: Request): Promise<boolean> {
  const { guid, name, capabilities, maxPanels } = display;
  const service = servers[0]?.service;
  if (!service) return Promise.resolve(true);
  service.setVideoPushClientGuid(guid);
  return new Promise((resolve) => {
    service.videoPush.updateClient(
      ({ success }) => resolve(success),
      servers,
      name,
      capabilities,
      maxPanels,
      KZWEB2.VideoPushApplications.mobile,
      !name, // whoever goes must not stay listed
    );
  });
}
