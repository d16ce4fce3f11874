import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';

/** Milliseconds after which the device may be in another network, where somebody else has the address of a web service. */
const PROOF_TIME = 10_000;

/** When each web service has last proven who it is. */
const provenAt = new WeakMap<KZWEB2.Service, number>();

/** Looks for a web service anew. Gives whether it was found. */
type Search = () => Promise<boolean>;
const searches = new WeakMap<KZWEB2.Service, Search>();

export const noteProof = (service: KZWEB2.Service): void => void provenAt.set(service, steadyNow());

/** For when the device may be in another network. */
export const forgetProof = (service: KZWEB2.Service): void => void provenAt.delete(service);

/** Has a web service looked for before each log-in, unless it was found just now. The returned function ends that. */
export function searchBeforeLogins(service: KZWEB2.Service, search: Search): () => void {
  searches.set(service, search);
  service.proveAddress = async () => ((await isRightService(service)) ? service.url() : undefined);
  return () => {
    searches.delete(service);
    service.proveAddress = undefined;
  };
}

/** Whether a web service is where it was found, and may be sent a secret. Unless that is known, it is looked for. */
export async function isRightService(service: KZWEB2.Service): Promise<boolean> {
  const isProven = steadyNow() - (provenAt.get(service) ?? Number.NEGATIVE_INFINITY) < PROOF_TIME;
  return isProven || (searches.get(service)?.() ?? true);
}
