import { isOwnedBy } from '../types/StoreUtils';

/*
 * What web services must still hear before their log-in ends, or before the page goes: first of all, that a session is
 * over.
 */

type Farewell = { ownerKey: string; heard: Promise<unknown> };
const underWay = new Set<Farewell>();

type Speaker = (ownerKey: string) => void;
const speakers = new Set<Speaker>();

/**
 * Calls before the log-in to a recorder or a web service ends, for whatever needs it to say farewell, until the returned
 * function is called. An empty key stands for all of them.
 */
export function beforeLogout(speak: Speaker): () => void {
  speakers.add(speak);
  return () => speakers.delete(speak);
}

/** Tells those who have something to say that a log-in is about to end. */
export function announceLogout(ownerKey = ''): void {
  for (const speak of speakers) speak(ownerKey);
}

/**
 * @param ownerKey that of what is left: the log-ins around it wait, as a recorder's does for its devices. It is empty for
 *   what no log-in waits for
 * @param heard ends when the web service has answered, or can't be reached
 */
export function addFarewell(ownerKey: string, heard: Promise<unknown>): void {
  const farewell = { ownerKey, heard };
  underWay.add(farewell);
  const end = () => underWay.delete(farewell);
  heard.then(end, end);
}

/** Calls when all has been heard that lies within a recorder or a web service: at once, if that is nothing. */
export function afterFarewells(ownerKey: string, proceed: () => void): void {
  const awaited = [...underWay].filter(({ ownerKey: key }) => key !== ownerKey && isOwnedBy(key, [ownerKey]));
  if (awaited.length === 0) proceed();
  else void Promise.allSettled(awaited.map(({ heard }) => heard)).then(proceed);
}

/** Waits for everything, also for what is added meanwhile. */
export async function farewellsHeard(): Promise<void> {
  while (underWay.size > 0) await Promise.allSettled([...underWay].map(({ heard }) => heard));
}
