import type * as KZWEB2 from '../../api-v2';

/** How often each web service has been taken out of use. */
const endings = new WeakMap<KZWEB2.Service, number>();

/** Marks all that is under way for a web service as outdated. */
export function outdateCalls(service: KZWEB2.Service): void {
  endings.set(service, (endings.get(service) ?? 0) + 1);
}

/**
 * Gives a question for the time when the answer comes: whether the call is still wanted. It is not when the web
 * service has been taken out of use meanwhile, which every change of its settings begins with: the new password
 * must not go to an address that the old host has named.
 */
export function beginCall(service: KZWEB2.Service): () => boolean {
  const before = endings.get(service);
  return () => endings.get(service) === before;
}
