import { httpPolicy } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import type { Entrances } from '../Entrances';
import { type DemoRequest, originOf } from '../http';
import type { Protocol } from '../steering';

const protocols = { http: 'http', https: 'https', ws: 'http', wss: 'https' } as const;

/** `http` and `https` lead to the web service itself, `ws` and `wss` to its subscription channel. */
type PortName = keyof typeof protocols;

export type PortNumbers = Record<PortName, number>;

export const portNames = Object.keys(protocols) as PortName[];

/**
 * The ports of a web service. All of them are taken from the moment when somebody asks for them, so that they stay free
 * for it, also those at which it answers nobody yet.
 */
export class Ports {
  #host: string | undefined;
  /** Where it listens, by addresses of its entrances. */
  readonly #current = new Map<PortName, Promise<string>>();
  /** Where it will from its next restart on, as far as that is elsewhere. */
  readonly #next = new Map<PortName, string>();
  #atStart: PortNumbers | undefined;
  #redirectsTo: number | undefined;
  /** Where clients find the web service. */
  address = '';
  /** By which protocols it answers there. */
  isOpen: Readonly<Record<Protocol, boolean>> = { http: false, https: false };

  /**
   * @param pages where the web service itself is asked
   * @param channel where its subscription channel is
   */
  constructor(
    private readonly pages: Entrances,
    private readonly channel: Entrances,
  ) {}

  /** Opens the one at which the web service is asked at first. */
  async open(protocol: Protocol = 'http', port?: number, host?: string): Promise<void> {
    this.#host = host;
    this.address = await this.pages.open(protocol, port, host);
    this.#current.set(protocol, Promise.resolve(this.address));
    this.isOpen = { http: protocol === 'http', https: protocol === 'https' };
  }

  /** All of them, as they are from the next restart on. */
  async numbers(): Promise<PortNumbers> {
    const numbers = { http: 0, https: 0, ws: 0, wss: 0 };
    for (const name of portNames) {
      numbers[name] = portOf(this.#next.get(name) ?? (await this.#currentAddress(name)));
    }
    this.#atStart ??= numbers;
    return numbers;
  }

  /** Whether a restart would move any of them. */
  get areChanged(): boolean {
    return this.#next.size > 0;
  }

  /** Takes these from the next restart on, unless others have some of them: then those are returned, and nothing changes. */
  async change(wanted: PortNumbers): Promise<number[]> {
    const opened = new Map<PortName, string>();
    const conflicts: number[] = [];
    for (const name of portNames) {
      const own = [await this.#currentAddress(name), this.#next.get(name)];
      if (own.some((address) => address && portOf(address) === wanted[name])) continue;
      const address = await this.#open(name, wanted[name]).catch(() => undefined);
      if (address) opened.set(name, address);
      else conflicts.push(wanted[name]);
    }
    if (conflicts.length > 0) {
      await this.#close(opened);
      return conflicts;
    }
    const dropped = new Map([...this.#next].filter(([name, address]) => portOf(address) !== wanted[name]));
    await this.#close(dropped);
    for (const name of dropped.keys()) this.#next.delete(name);
    for (const [name, address] of opened) this.#next.set(name, address);
    return [];
  }

  /** The same with those of the start. */
  async restoreDefaults(): Promise<number[]> {
    const numbers = await this.numbers();
    return this.change(this.#atStart ?? numbers);
  }

  /**
   * Moves to the ports that were chosen.
   * @param policy what becomes of plain HTTP beside HTTPS, as `httpPolicy` has it; missing without HTTPS
   */
  async move(policy?: string): Promise<void> {
    for (const [name, address] of this.#next) {
      await this.#entrancesOf(name).close(await this.#currentAddress(name));
      this.#current.set(name, Promise.resolve(address));
    }
    this.#next.clear();
    const [http, https] = [await this.#currentAddress('http'), await this.#currentAddress('https')];
    this.isOpen = { http: policy !== httpPolicy.disabled, https: policy !== undefined };
    this.pages.shut(http, !this.isOpen.http);
    this.pages.shut(https, !this.isOpen.https);
    this.address = this.isOpen.http ? http : https;
    this.#redirectsTo = policy === httpPolicy.redirect ? portOf(https) : undefined;
  }

  /** Where a client has to ask again because it came by plain HTTP, if it has to. */
  redirect(request: DemoRequest): string | undefined {
    if (!this.#redirectsTo) return undefined;
    const { protocol, hostname } = new URL(originOf(request));
    const isSecure = protocol === 'https:';
    return isSecure ? undefined : `https://${hostname}:${this.#redirectsTo}${request.incoming.url}`;
  }

  #currentAddress(name: PortName): Promise<string> {
    const address = this.#current.get(name) ?? this.#open(name);
    this.#current.set(name, address);
    return address;
  }

  async #close(addresses: ReadonlyMap<PortName, string>): Promise<void> {
    await Promise.all([...addresses].map(([name, address]) => this.#entrancesOf(name).close(address)));
  }

  /** Whoever knows the port of the channel may use it at once; the web service itself waits for its restart. */
  #open(name: PortName, port?: number): Promise<string> {
    return this.#entrancesOf(name).open(protocols[name], port, this.#host, this.#isPage(name));
  }

  #entrancesOf = (name: PortName): Entrances => (this.#isPage(name) ? this.pages : this.channel);

  #isPage = (name: PortName): boolean => name === 'http' || name === 'https';
}

/** An address doesn't name the usual port of its protocol. */
function portOf(address: string): number {
  const { port, protocol } = new URL(address);
  return Number(port) || (protocol === 'https:' ? 443 : 80);
}
