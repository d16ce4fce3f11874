import type { CDPSession, Page } from 'playwright';
import { waitFor } from '../../test/node/engines/waitFor';
import { countHeldIn } from '../countHeld';
import type { Figure } from '../Figure';
import type { ClientSite } from './ClientSite';

/** Milliseconds in which all that is ending has ended: a list is asked for once a second, changes every three. */
const PATIENCE = 20_000;

/** Does something so many times, and ends as it has begun. */
export type Act = (times: number) => Promise<void>;

/** Counts what the page holds, and what the web service holds for it. */
export class Keeper {
  constructor(
    private readonly site: ClientSite,
    private readonly page: Page,
    private readonly devTools: CDPSession,
  ) {}

  /** @param firstRound how often it is done before: what is made once and kept is no leftover */
  async measure(what: string, times: number, act: Act, firstRound = 20): Promise<Figure> {
    await act(firstRound);
    const before = await this.#countAtRest();
    await act(times);
    const grow = async () => {
      const after = await this.#count();
      return Object.entries(after).map(([name, count]) => ({ name, count: count - (before[name] ?? 0) }));
    };
    const isClean = async () => (await grow()).every(({ count }) => count <= 0);
    await waitFor('nothing', isClean, PATIENCE).catch(() => {});
    const growth = await grow();
    return {
      name: `whatever the page or the web service still holds after ${times} ${what}`,
      value: Math.max(0, ...growth.map(({ count }) => count)),
      limit: 0,
      unit: '',
      beside: growth.map(({ name, count }) => `${name} ${count}`).join(', '),
    };
  }

  /** Twice the same. */
  async #countAtRest(): Promise<Record<string, number>> {
    let last = '';
    return waitFor('a page at rest', async () => {
      const counts = await this.#count();
      const isSame = JSON.stringify(counts) === last;
      last = JSON.stringify(counts);
      return isSame ? counts : undefined;
    });
  }

  async #count(): Promise<Record<string, number>> {
    return {
      ...(await countHeldIn(this.devTools, this.page)),
      messages: await this.#countIn('Map', COUNT_MESSAGES),
      changes: await this.#countIn('Set', COUNT_CHANGES),
      sessions: this.site.demo.openLogins().recorder,
      pictures: await this.#countIn('ImageBitmap', COUNT_PICTURES),
      decoders: await this.#countIn('VideoDecoder', COUNT_DECODERS),
      requests: this.site.demo.requests().filter(({ endedAt }) => !endedAt).length,
    };
  }

  /** Looks through all objects of a kind that there are, since the built page shows nobody its own. */
  async #countIn(kind: string, functionDeclaration: string): Promise<number> {
    const { devTools } = this;
    const objectGroup = 'looked through';
    const prototype = await devTools.send('Runtime.evaluate', {
      expression: `${kind}.prototype`,
      objectGroup,
    });
    const { objects } = await devTools.send('Runtime.queryObjects', {
      prototypeObjectId: prototype.result.objectId ?? '',
      objectGroup,
    });
    const { result } = await devTools.send('Runtime.callFunctionOn', {
      objectId: objects.objectId,
      returnByValue: true,
      functionDeclaration,
    });
    await devTools.send('Runtime.releaseObjectGroup', { objectGroup });
    return result.value;
  }
}

/** The subscriptions of the message bus, which has a list for each message. */
const COUNT_MESSAGES = `function () {
  const lists = this.find((map) => Array.isArray(map.get('modeChange')));
  return [...lists.values()].reduce((sum, { length }) => sum + length, 0);
}`;

/** The subscriptions to changes of a system, for which the web service is asked again and again. */
const COUNT_CHANGES = `function () {
  return this.flatMap((set) => [...set]).filter((entry) => entry?.subscription && entry.topic).length;
}`;

/** Those that are decoded, and not closed. */
const COUNT_PICTURES = `function () {
  return this.filter(({ width }) => width > 0).length;
}`;

const COUNT_DECODERS = `function () {
  return this.filter(({ state }) => state !== 'closed').length;
}`;
