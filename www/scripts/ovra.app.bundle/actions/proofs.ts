import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';

/** Milliseconds after which the device may be in another network, where somebody else has the address of a web service. */
const PROOF_TIME = 10_000;

/** When each web service has last proven who it is. */
let provenAt = new WeakMap<KZWEB2.Service, number>();

/** Looks for a web service anew. Gives whether it was found. */
type Search = () => Promise<boolean>;
const searches = new WeakMap<KZWEB2.Service, Search>();

export const noteProof = (service: KZWEB2.Service): void => void provenAt.set(service, steadyNow());

/** For when the device may be in another network. */
export const forgetProof = (service: KZWEB2.Service): void => void provenAt.delete(service);

/** The same for all web services. */
export function forgetProofs(): void {
  provenAt = new WeakMap();
}

/** Whether a web service was found just now, so that what is told at its address comes from there. */
export const isProven = (service: KZWEB2.Service): boolean =>
  steadyNow() - (provenAt.get(service) ?? Number.NEGATIVE_INFINITY) < PROOF_TIME;

/** Has a web service looked for before each log-in, unless it was found just now. The returned function ends that. */
export function searchBeforeLogins(service: KZWEB2.Service, search: Search): () => void {
  searches.set(service, search);
  service.findUrl = async () => ((await isRightService(service)) ? service.url() : undefined);
  return () => {
    searches.delete(service);
    service.findUrl = undefined;
  };
}

/** Whether a web service is where it was found, and may be sent a secret. Unless that is known, it is looked for. */
export async function isRightService(service: KZWEB2.Service): Promise<boolean> {
  return isProven(service) || (searches.get(service)?.() ?? true);
}
