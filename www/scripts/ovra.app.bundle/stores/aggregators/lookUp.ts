import type * as KZWEB2 from '../../../api-v2';
import { getListTime, type Renewal } from '../../actions/listings';
import { createSignal } from '../../libs/flux/createSignal';
import { getServerKey } from '../../types/StoreUtils';
import type { CallReference } from '../APIFetchStore';
import ServerStore from '../ServerStore';
import { getListAccess, getListState, isConfirmed } from './lists';

/*
 * A list is as old as the question to which it is the answer. So what it lacks is looked for before it counts as missing: only a
 * list that was asked for after somebody needed it may say no.
 */

/** What the lists of recorders tell of a name. */
export type Answer<Item> =
  | { kind: 'this'; item: Item }
  /** Whoever may list it has answered since it was needed, without it. */
  | { kind: 'none' }
  /** Not all of those have answered yet. */
  | { kind: 'awaited' };

/** The action that asks a recorder for a list. */
export type ListCall = CallReference & ((server: KZWEB2.Server, renewal?: Renewal) => void);

/** In which lists something must be, and since when it is needed, by `steadyNow`. */
export type Place = {
  call: ListCall;
  since: number;
  /** The recorders that can be meant, of which those don't count that are switched off. Without them, it is any. */
  servers?: readonly KZWEB2.Server[] | undefined;
};

/** Looks for what is one thing wherever it is listed, as what has an id on one recorder, or a path on all of them. */
export function lookUp<Item>(item: Item | undefined, place: Place): Answer<Item> {
  if (item !== undefined) return { kind: 'this', item };
  return { kind: isListedSince(place) ? 'none' : 'awaited' };
}

/** Whether all recorders that can be meant have listed what they have, since it was needed. Those that haven't are asked. */
export function isListedSince({ call, since, servers = ServerStore.getServers() }: Place): boolean {
  const late = servers.filter(
    (server) =>
      ServerStore.isEnabled(server) &&
      getListAccess(server, call) !== 'closed' &&
      !hasListedSince(server, call, since),
  );
  for (const server of late) need({ server, call, since });
  return late.length === 0;
}

/** A list that lacks what was there before may be that of a recorder which has only just started: it says no to nothing. */
const hasListedSince = (server: KZWEB2.Server, call: ListCall, since: number) =>
  getListTime(server, call) >= since && isConfirmed(getListState(server, call));

/** A list that somebody needs, as it is at this time or later. */
export type Need = { server: KZWEB2.Server; call: ListCall; since: number };

/** By recorder and list. Whoever looks for something may be drawing, or in a dispatch: `askForNeeds` does the rest. */
const needs = new Map<string, Need>();
const changes = createSignal();

function need(added: Need): void {
  const key = `${getServerKey(added.server)} ${added.call.id}`;
  const known = needs.get(key);
  if (known && known.server === added.server && known.since >= added.since) return;
  needs.set(key, added);
  changes.announce();
}

/** The lists that somebody needs, and no recorder has sent since. */
export function getNeeds(): readonly Need[] {
  changes.noteRead();
  for (const [key, { server, call, since }] of needs) {
    const isOver = !ServerStore.isEnabled(server) || getListAccess(server, call) === 'closed';
    if (isOver || hasListedSince(server, call, since)) needs.delete(key);
  }
  return [...needs.values()];
}
