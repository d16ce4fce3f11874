import type { ServiceConfig } from '../admin/ServiceConfig';
import { httpPolicy } from '../head/serviceConfigTypes';
import { normaliseAddress } from '../service/address';

type Changes = Pick<ServiceConfig, 'updatedPorts' | 'updatedProtocol'>;

/**
 * Where a web service can be reached once it has restarted with another port or without its certificate. One that has got
 * a certificate answers by HTTP as before, unless it is set not to.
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
  const losesHttp = updatedProtocol === 'https' && updatedPorts?.httpPolicy === httpPolicy.disabled;
  if (!updatedPorts) return losesHttps ? address.replace(/^https:/i, 'http:') : address;

  const url = new URL(normaliseAddress(address || `${page.protocol}//${page.hostname}`));
  if (losesHttps) url.protocol = 'http:';
  if (losesHttp) url.protocol = 'https:';
  url.port = `${url.protocol === 'http:' ? updatedPorts.http : updatedPorts.https}`;
  return url.href;
}
