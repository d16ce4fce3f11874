import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import {
  getDeviceSensorKey,
  getSecurityIntegrationDeviceKey,
  getServerKey,
  getTriggerKey,
} from '../types/StoreUtils';
import { createSignal } from './flux/createSignal';
import { UxConstants } from './UxConstants';

/*
 * How fresh the states are that the screen shows: when each was asked for last, and whether an answer came. What is
 * asked for is named by a key of `stateKeys`.
 */

/** What is asked for together, and so has one age. */
export const stateKeys = {
  devices: (server: KZWEB2.Server) => `devices ${getServerKey(server)}`,
  sensors: (device: KZWEB2.SecurityIntegrationsDevice) =>
    `sensors ${getSecurityIntegrationDeviceKey(device)}`,
  /** One that its device has left out, while it tells of the others. */
  missingSensor: (sensor: KZWEB2.SecurityIntegrationsDeviceSensor) => `sensor ${getDeviceSensorKey(sensor)}`,
  trigger: (trigger: KZWEB2.Trigger) => `trigger ${getTriggerKey(trigger)}`,
  /** What a recorder tells of all its cameras that the screen shows. */
  cameras: (server: KZWEB2.Server) => `cameras ${getServerKey(server)}`,
};

/** Milliseconds for which a state counts as the present one after it was asked for: three polls. */
const LIFETIME = 3 * UxConstants.interval.medium;

type Report = {
  /** The number of the request that was answered, or lost, last. */
  request: number;
  /** When the request left whose answer told the state; missing while there was none. */
  time?: Date;
  /** On the clock of `steadyNow`; 0 when the last request was lost. */
  askedAt: number;
  isCurrent: boolean;
};

const reports = new Map<string, Report>();
let requestCount = 0;
/** The last request before the last pause. */
let lastOutdated = 0;
/** When the next state grows old, by `steadyNow`. */
let nextReview = Number.POSITIVE_INFINITY;
let timer: number | undefined;

/** Tells whenever a state ceases to be the present one, or is again. */
const signal = createSignal();

function findReport(key: string): Report | undefined {
  signal.noteRead();
  return reports.get(key);
}

/** A request for states, from the moment at which it leaves. */
export type StateRequest = {
  /** When that was, on the clock of `steadyNow`. */
  readonly askedAt: number;
  /**
   * Tells that an answer has told a state. False when a newer answer was there before, and the state must be left alone.
   *
   * @param isRemembered it is only what was known before, which gets no younger by being told again
   */
  answer(key: string, isRemembered?: boolean): boolean;
  /** Tells that no answer has come, or that it left a state out. */
  lose(key: string): void;
};

/** When each state was wanted last, whatever came of it. */
const questions = new Map<string, number>();

/** Tells that a state will be asked for, at once or as soon as other requests leave room. */
export function noteQuestion(key: string): void {
  questions.set(key, steadyNow());
}

/** Milliseconds since that was last told of a state. */
export const getQuestionAge = (key: string): number =>
  steadyNow() - (questions.get(key) ?? Number.NEGATIVE_INFINITY);

export function askForState(): StateRequest {
  const request = ++requestCount;
  const time = new Date();
  const askedAt = steadyNow();
  if (askedAt >= nextReview) review(); // after a sleep of the device, its timer is late
  const isOutdated = (key: string) => request < (reports.get(key)?.request ?? 0);
  return {
    askedAt,
    answer(key, isRemembered = false) {
      if (isOutdated(key)) return false;
      report(key, { request, time: isRemembered ? reports.get(key)?.time : time, askedAt });
      return true;
    },
    lose(key) {
      if (!isOutdated(key)) report(key, { request, time: reports.get(key)?.time, askedAt: 0 });
    },
  };
}

/** After a pause, every state is old until it is asked for again. */
export function outdateStates(): void {
  lastOutdated = requestCount;
  review();
}

export const isStateCurrent = (key: string): boolean => findReport(key)?.isCurrent ?? false;

/** Whether the last request for it has had no answer. */
export const isStateLost = (key: string): boolean => findReport(key)?.askedAt === 0;

/** When the state was asked for that is known; nothing when it never was. */
export const getStateTime = (key: string): Date | undefined => findReport(key)?.time;

const isFresh = ({ request, askedAt }: Pick<Report, 'request' | 'askedAt'>, now = steadyNow()) =>
  askedAt > 0 && request > lastOutdated && now - askedAt < LIFETIME;

function report(key: string, news: Omit<Report, 'isCurrent'>): void {
  const wasCurrent = isStateCurrent(key);
  const isCurrent = isFresh(news);
  reports.set(key, { ...news, isCurrent });
  if (isCurrent !== wasCurrent) signal.announce();
  const end = news.askedAt + LIFETIME;
  if (isCurrent && end < nextReview) reviewAt(end); // one that was long on its way grows old before the others
}

function reviewAt(time: number): void {
  clearTimeout(timer);
  nextReview = time;
  timer = window.setTimeout(review, Math.max(time - steadyNow(), 0) + 1);
}

/** Finds what has grown old, and comes back when the next state will. */
function review(): void {
  clearTimeout(timer);
  nextReview = Number.POSITIVE_INFINITY;
  const now = steadyNow();
  let oldest = Number.POSITIVE_INFINITY;
  for (const each of reports.values()) {
    if (!each.isCurrent) continue;
    each.isCurrent = isFresh(each, now);
    if (each.isCurrent) oldest = Math.min(oldest, each.askedAt);
    else signal.announce();
  }
  if (oldest < Number.POSITIVE_INFINITY) reviewAt(oldest + LIFETIME);
}
