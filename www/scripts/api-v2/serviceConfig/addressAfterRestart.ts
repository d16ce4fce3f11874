import type { ServiceConfig } from '../admin/ServiceConfig';
import { normaliseAddress } from '../service/address';

type Changes = Pick<ServiceConfig, 'updatedPorts' | 'updatedProtocol'>;

/**
 * Where a web service can be reached once it has restarted with another port or without its certificate. One that has got
 * a certificate answers by HTTP as before.
 *
 * @param address empty for a web service at the page's own origin
 * @param page whose own port doesn't count, because it is what has changed
 */
export function addressAfterRestart(
  address: string,
  { updatedPorts, updatedProtocol }: Changes,
  page: Pick<Location, 'protocol' | 'hostname'> = location,
): string {
  const losesHttps = updatedProtocol === 'http';
  if (!updatedPorts) return losesHttps ? address.replace(/^https:/i, 'http:') : address;

  const url = new URL(normaliseAddress(address || `${page.protocol}//${page.hostname}`));
  if (losesHttps) url.protocol = 'http:';
  url.port = `${url.protocol === 'http:' ? updatedPorts.http : updatedPorts.https}`;
  return url.href;
}
