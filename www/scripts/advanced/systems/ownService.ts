import { hurry } from '@brinmoor/chain';
import { serviceAuthTypes } from '../../api-v2/head/serviceAuthTypes';
import { Service } from '../../api-v2/Service';
import { subscribe } from '../core/bus';
import { Link } from './Link';

/** The web service that has served the page: it lies in the same directory. */
export const createOwnService = (): Service => new Service('', location.pathname.replace(/[^/]*$/, ''));

/** Milliseconds. */
const PATIENCE = 10_000;

/**
 * Whether the web service wants a log-in before it opens this page. A recorder refuses requests in the same way, and so does a
 * proxy, but neither has the web service say so itself.
 */
export async function wantsLogin({ auth }: Service): Promise<boolean> {
  const type = await new Promise<string>((resolve) => {
    auth.getType((_status, named = serviceAuthTypes.unknown) => resolve(named));
  });
  if (type === serviceAuthTypes.unknown || type === serviceAuthTypes.none) return false;
  const signal = AbortSignal.timeout(PATIENCE);
  const page = await fetch(location.href, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  return page?.type === 'opaqueredirect';
}

/** Milliseconds between two questions for the resource key. */
const KEY_PERIOD = 60_000;

const keys = new WeakMap<Service, Link<[key: string]>>();

/**
 * Asks for the resource key, since a web service that starts anew makes another one: whoever is refused without a log-in may have
 * an old one.
 */
export function renewResourceKey(service: Service): void {
  const link = keys.get(service) ?? createKeyLink(service);
  keys.set(service, link);
  void link.join();
}

function createKeyLink(service: Service): Link<[key: string]> {
  let { resourceKey: known } = service;
  return new Link({
    send: (callback) => service.getResourceKey(callback),
    take(key = known) {
      if (key !== known) hurry(); // what has failed for want of it
      known = key;
    },
  });
}

/** Keeps the resource key that has come with the page up to date. */
export function keepResourceKey(service: Service): void {
  setInterval(() => renewResourceKey(service), KEY_PERIOD);
  subscribe('serverLoaded', (_id, isLoaded) => isLoaded || renewResourceKey(service)); // a restart ends all log-ins
}
