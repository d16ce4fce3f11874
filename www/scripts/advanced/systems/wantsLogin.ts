import { serviceAuthTypes } from '../../api-v2/head/serviceAuthTypes';
import type { Service } from '../../api-v2/Service';

/** Milliseconds. */
const PATIENCE = 10_000;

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
  const signal = AbortSignal.timeout(PATIENCE);
  const page = await fetch(location.href, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  if (page?.type === 'opaqueredirect') return true;
  return page?.ok ? false : undefined;
}
