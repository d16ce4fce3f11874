import { Listing, START_TIME, steadyNow } from '@brinmoor/chain';
import { untilReleased } from '@brinmoor/presses';
import { lowerCase } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { isSameReply } from '../../api-v2/request/answers';
import { createSignal } from '../libs/flux/createSignal';
import { runLater } from '../libs/flux/runLater';
import { Logger } from '../libs/Logger';
import type { Peer } from '../types/Peer';
import { unlessOutdated, watchUse } from './outdatedCalls';
import { reportOutcome } from './reportOutcome';

/** The action that asks for a list. */
type Call = { id: string };

/**
 * Goes along with the question for a list that is known, and hears that it has been answered. Nobody else is told that the list is
 * being asked for, nor of an answer that is the same as the last one.
 */
export type Renewal = (status: KZWEB2.ResponseStatus) => void;

/** What a list may hold. Cases have a GUID where others have ids, tours and the views of older web services only a name. */
type Item = {
  id?: unknown;
  deviceId?: unknown;
  guid?: string;
  name?: string;
  folder?: { id?: unknown } | null;
};

/** The session in which a group was read stands in front of its path. */
const GROUP_SESSION = /^(0x)?[0-9a-f-]+_(?=\/)/;

const keyOf = ({ id = '', deviceId, guid, name, folder }: Item): string =>
  JSON.stringify(id === '' ? [guid ?? name, folder?.id] : [deviceId, `${id}`.replace(GROUP_SESSION, '')]);

type Known = {
  listing: Listing<Item>;
  /** All that the last answer has brought that wasn't doubted. */
  answer?: readonly [list: readonly Item[], ...more: readonly unknown[]];
  status?: KZWEB2.ResponseStatus;
  /** When the question was sent that was answered first, and the one that was answered last, by `steadyNow`. */
  firstAskedAt?: number;
  askedAt?: number;
};

type KnownOfPeer = { isStillInUse: () => boolean; byCall: Map<string, Known> };

/** What each web service and each recorder has listed since it was taken into use. */
const known = new WeakMap<Peer, KnownOfPeer>();

function getKnown(peer: Peer): KnownOfPeer['byCall'] {
  const held = known.get(peer);
  if (held?.isStillInUse()) return held.byCall;
  const byCall = new Map();
  known.set(peer, { isStillInUse: watchUse(peer), byCall });
  return byCall;
}

function findKnown(peer: Peer, { id }: Call): Known {
  const byCall = getKnown(peer);
  const held = byCall.get(id) ?? { listing: new Listing<Item>(keyOf) };
  byCall.set(id, held);
  return held;
}

/**
 * Wraps the action that takes a list of a recorder or a web service: what was there before stays in it until it has been
 * missing several times in a row.
 *
 * @param call the action that has asked for it
 */
export function believe<Asked extends Peer, Listed extends Item, More extends readonly unknown[]>(
  call: Call,
  take: (peer: Asked, list: readonly Listed[], ...more: More) => void,
): (peer: Asked, list: readonly Listed[], ...more: More) => void {
  return (peer, list, ...more) => {
    const held = findKnown(peer, call);
    const believed = held.listing.take(list);
    // Each answer numbers its folders anew: what was there fits only those that came with it.
    const isDoubted = more.length > 0 && held.listing.state === 'doubted';
    held.answer = (isDoubted && held.answer) || [believed, ...more];
    take(peer, ...(held.answer as readonly [readonly Listed[], ...More])); // one call brings one kind of things
  };
}

/** Tells of each answer, also of one that has brought nothing new. */
const answers = createSignal();

/**
 * When the question was sent to which a list is the answer, by `steadyNow`: what was made on the recorder after that may be
 * missing in it.
 */
export function getListTime(peer: Peer, { id }: Call): number {
  answers.noteRead();
  return getKnown(peer).get(id)?.askedAt ?? Number.NEGATIVE_INFINITY;
}

/** Notes that a list holds all that the recorder had at a time. */
export function noteListTime(peer: Peer, call: Call, askedAt: number): void {
  const held = findKnown(peer, call);
  held.firstAskedAt ??= askedAt;
  held.askedAt = Math.max(askedAt, held.askedAt ?? askedAt);
  answers.announce();
}

/**
 * Whether a list has been told for longer than a recorder takes to start: what was there in an earlier run, and hasn't come since, is
 * missing then.
 */
export function isSettledList(peer: Peer, { id }: Call): boolean {
  answers.noteRead();
  const { firstAskedAt = 0, askedAt = 0 } = getKnown(peer).get(id) ?? {};
  return askedAt - firstAskedAt >= START_TIME;
}

/** A list, and what has come with it. */
type Answer = readonly [list: readonly Item[], ...more: readonly unknown[]];

/** An action set with `fetchX`, which asks for a list, `fetchXSuccess` and `fetchXError`. */
type ListActions<FetchX extends string> = Readonly<
  Record<FetchX, Call> &
    Record<`${FetchX}Success` | `${FetchX}Error`, (peer: never, ...answer: never) => void>
>;

/** Whom an action tells of. */
type PeerOf<Action> = Action extends (peer: infer Asked, ...answer: never) => void ? Asked : never;

/** What it takes besides. */
type AnswerOf<Action> = Action extends (peer: never, ...answer: infer Answer) => void ? Answer : never;

/**
 * Gives the callback for a call of the client library that brings a list. It fires `fetchXSuccess` or `fetchXError`, as `reportOutcome`
 * does, and the list is believed and renewed.
 *
 * @param fetchX the name of the action that asks for the list
 * @param failure what the log says when there is none: without it, the words of that name
 */
export function reportList<FetchX extends string, Actions extends ListActions<FetchX>>(
  actions: Actions,
  fetchX: FetchX,
  peer: Peer & PeerOf<Actions[`${FetchX}Success`]>,
  renewal?: Renewal,
  failure = lowerCase(fetchX),
): (status: KZWEB2.ResponseStatus, ...answer: Partial<AnswerOf<Actions[`${FetchX}Success`]>>) => void {
  const call: Call = actions[fetchX];
  const [setName = ''] = call.id.split('.');
  const askedAt = steadyNow();
  const noteTime = unlessOutdated(peer, () => noteListTime(peer, call, askedAt));
  const take = believe(call, actions[`${fetchX}Success`] as (peer: Peer, ...answer: Answer) => void);
  const report = reportOutcome<Peer, Answer>(
    Logger.getLogger(setName),
    failure,
    peer,
    (...answer) => {
      take(...answer);
      noteTime(); // whoever hears of it finds what has come with it
    },
    actions[`${fetchX}Error`] as (peer: Peer) => void,
  );
  return async (status, ...answer) => {
    renewal?.(status);
    const released = untilReleased();
    if (released) await released;
    const held = findKnown(peer, call);
    const isNews = held.listing.state === 'doubted' || !isSameReply(status, held.status);
    held.status = status;
    if (!renewal || isNews) report(status, ...(answer as Partial<Answer>));
    else if (status.success) runLater(noteTime); // the answer before may have yet to be taken
  };
}

/** What the answers to a call have told so far. */
export const getListing = (peer: Peer, call: Call): Listing<Item> => findKnown(peer, call).listing;

/** How far the list can be relied on that a call has brought last. */
export const getListingState = (peer: Peer, { id }: Call): Listing<Item>['state'] =>
  getKnown(peer).get(id)?.listing.state ?? 'known';

/** Whether the list that a call has brought last was without something that was there before. */
export const isMissing = (peer: Peer, { id }: Call, item: Item): boolean =>
  getKnown(peer).get(id)?.listing.isMissing(item) === true;

/** Whether a list has come so lately that asking again would tell nothing new. */
export const isFreshList = (peer: Peer, { id }: Call): boolean =>
  getKnown(peer).get(id)?.listing.isFresh === true;
