import { isPageRedirected } from '@brinmoor/chain/isPageRedirected';
import { serviceAuthTypes } from '../../api-v2/head/serviceAuthTypes';
import type { Service } from '../../api-v2/Service';

/**
 * Whether the web service wants a log-in before it opens this page. A recorder refuses requests in the same way, and so does a
 * proxy, but neither has the web service say so itself. Gives nothing while that can't be told.
 */
export async function wantsLogin({ auth }: Service): Promise<boolean | undefined> {
  const type = await new Promise<string>((resolve) => {
    auth.getType((_status, named = serviceAuthTypes.unknown) => resolve(named));
  });
  if (type === serviceAuthTypes.unknown) return undefined;
  if (type === serviceAuthTypes.none) return false;
  return isPageRedirected();
}
