import type * as KZWEB2 from '../../../api-v2';
import { readServiceVersion } from './readServiceVersion';

/**
 * Whether a password may go to the address that a web service was reached at some time ago. The device may be in
 * another network by now, where another machine holds that address. Over HTTPS the certificate sees to that; over
 * HTTP it must at least be a web service that answers.
 */
export async function confirmAddress(service: KZWEB2.Service): Promise<boolean> {
  const url = service.url();
  return url.startsWith('https:') || (await readServiceVersion(url)) !== undefined;
}
