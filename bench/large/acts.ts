import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession } from 'playwright';
import type { Figure } from '../Figure';
import { findLongest, watchMainThread } from '../lists/watchMainThread';

/** Milliseconds after an act in which whatever it has set off is done. */
const AFTERMATH = 1000;

/** What a figure is about, and how it reads there. */
const KINDS = {
  filter: 'a list is filtered letter by letter',
  press: 'something is pressed',
  change: 'a list changes',
};

/** Something that is done to a client, after whatever stands before it in the list. */
export type Act<Client> = {
  kind: keyof typeof KINDS;
  name: string;
  act: (client: Client) => Promise<unknown>;
};

/** A client with a site of its own. */
export type Watched<Client> = { client: Client; devTools: CDPSession };

/**
 * The longest tasks of a client with the large site, those of the small one beside them.
 *
 * @param where on which device, as the figures tell it
 * @param limit in milliseconds
 */
export async function compareActs<Client>(
  where: string,
  limit: number,
  acts: readonly Act<Client>[],
  sites: Record<'small' | 'large', Watched<Client>>,
): Promise<Figure[]> {
  const seen: { kind: string; large: number; beside: string }[] = [];
  for (const { kind, name, act } of acts) {
    const time = async ({ client, devTools }: Watched<Client>) => {
      const work = await watchMainThread(devTools, async () => {
        await act(client);
        await sleep(AFTERMATH);
      });
      return findLongest(work);
    };
    const small = await time(sites.small);
    const large = await time(sites.large);
    seen.push({ kind, large, beside: `${name} ${large.toFixed()}, small site ${small.toFixed()}` });
  }
  return Object.entries(KINDS).map(([wanted, happening]) => {
    const slowestFirst = seen
      .filter(({ kind }) => kind === wanted)
      .toSorted((one, other) => other.large - one.large);
    return {
      name: `longest task on a ${where} while ${happening}`,
      value: slowestFirst[0]?.large ?? Number.NaN,
      limit,
      unit: 'ms',
      beside: slowestFirst.map(({ beside }) => beside).join('; '),
    };
  });
}
