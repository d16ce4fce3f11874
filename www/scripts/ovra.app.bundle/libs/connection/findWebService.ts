import { endingWith } from '@brinmoor/renderer/endingWith';
import { delay, noop, Semaphore } from 'es-toolkit';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { Logger } from '../Logger';
import { type Identity, recognise, type ToldRecorders } from './identity';
import { MIN_SUPPORTED_VERISON, readServiceVersion, type ServiceVersions } from './readServiceVersion';

const logger = Logger.getLogger('ServiceActions');

/** Milliseconds by which a preferred address is asked before the next. Where it answers, the others are left in peace. */
const HEAD_START = 300;

/** A web view opens 6 connections to a host and 10 in all. Of one place with many addresses, the better ones are in no hurry. */
const MAX_PARALLEL_ADDRESSES = 4;

/** Addresses of which each counts only once those before it have failed. */
export type Place = readonly AddressCandidate[];

export type SoughtService = {
  /** The place in use, or the one that was entered. */
  first: Place;
  /** Of these, the one that answers first is as good as any. */
  others?: readonly Place[];
  /** Whoever answers is taken for the web service where this is missing. */
  known?: Identity;
};

/** `address` is where it has answered, behind any redirect. */
export type FoundService = AddressCandidate & ServiceVersions & ToldRecorders;

/** Why none was found: none has answered, another one has, one that may be another, or one that is too old. */
export type SearchFailure = 'silent' | 'foreign' | 'unproven' | 'unsupported';

export type SearchOutcome = ({ state: 'found' } & FoundService) | { state: SearchFailure };

/**
 * Looks for a web service, in the same way whoever needs it. The first that proves to be the right one wins, wherever that is.
 * No secret is sent.
 */
export async function findWebService(
  { first, others = [], known }: SoughtService,
  signal?: AbortSignal,
): Promise<SearchOutcome> {
  const search = endingWith(signal);
  const failures: SearchFailure[] = [];
  const lookAt = async (place: Place) => {
    const outcome = await lookInOrder(place, known, search.signal);
    if (outcome.state === 'found') return outcome;
    failures.push(outcome.state);
    throw new Error(outcome.state);
  };
  const inUse = lookAt(first);
  const headStart = Promise.race([inUse.catch(noop), delay(HEAD_START)]);
  const elsewhere = others.map(async (place) => {
    await headStart;
    return lookAt(place);
  });
  try {
    return await Promise.any([inUse, ...elsewhere]);
  } catch {
    return { state: mostTelling(failures) };
  } finally {
    search.abort();
  }
}

const mostTelling = (failures: readonly SearchFailure[]): SearchFailure =>
  (['unsupported', 'foreign', 'unproven'] as const).find((failure) => failures.includes(failure)) ?? 'silent';

/** Why each address has failed last. A silent one is asked for days, and only what is new stands in every log. */
const lastReasons = new Map<string, string>();

function logProbe(address: string, reason?: string): void {
  const isNews = reason !== undefined && reason !== lastReasons.get(address);
  const log = isNews ? logger.warn : logger.debug;
  log('test network address connectivity', address, reason === undefined ? 'success' : `error: ${reason}`);
  if (reason === undefined) lastReasons.delete(address);
  else lastReasons.set(address, reason);
}

/** Where the outcome still counts, only the time-out has ended the request. */
const reasonOf = ({ name, message }: Error) => (name === 'AbortError' ? 'timeout' : message);

/** Waits for none of them for long, since whoever speaks only HTTP may be silent to HTTPS. */
async function lookInOrder(
  place: Place,
  known: Identity | undefined,
  signal: AbortSignal,
): Promise<SearchOutcome> {
  const turns = new Semaphore(MAX_PARALLEL_ADDRESSES);
  const lookInTurn = async (candidate: AddressCandidate) => {
    await turns.acquire();
    const outcome = await lookAtAddress(candidate, known, signal);
    turns.release();
    return outcome;
  };
  const asked: Promise<SearchOutcome>[] = [];
  for (const candidate of place) {
    const last = asked.at(-1);
    const before = last && (await Promise.race([last, delay(HEAD_START)]));
    if (before?.state === 'found') break;
    asked.push(lookInTurn(candidate));
  }
  const failures: SearchFailure[] = [];
  for (const answer of asked) {
    const outcome = await answer;
    if (outcome.state === 'found') return outcome;
    failures.push(outcome.state);
  }
  return { state: mostTelling(failures) };
}

async function lookAtAddress(
  { address: asked, type }: AddressCandidate,
  known: Identity | undefined,
  signal: AbortSignal,
): Promise<SearchOutcome> {
  const answer = await readServiceVersion(asked, signal).catch(reasonOf);
  if (signal.aborted) return { state: 'silent' };
  if (typeof answer === 'string') {
    logProbe(asked, answer);
    return { state: 'silent' };
  }
  logProbe(asked);
  // Nobody is led from HTTPS to where passwords can be read on the way.
  if (asked.startsWith('https:') && !answer.address.startsWith('https:')) return { state: 'silent' };
  if (answer.currentVersion.lessThan(MIN_SUPPORTED_VERISON)) return { state: 'unsupported' };
  const recognised = known ? await recognise(answer.address, known) : ({ state: 'right' } as const);
  return recognised.state === 'right' ? { ...recognised, state: 'found', type, ...answer } : recognised;
}
