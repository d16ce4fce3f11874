import { type DemoRequest, originOf } from '../http';
import type { Site } from '../Site';

/** The token of a log-in to the web service that the log-in form has left with the browser. */
export const cookieToken = ({ incoming }: DemoRequest): string =>
  incoming.headers.cookie?.match(/(?:^|; *)token=([^;]*)/)?.[1] ?? '';

/** Whether a browser may see what only those see who are logged in to the web service, where it wants that. */
export const isLoggedIn = (site: Site, request: DemoRequest): boolean =>
  site.serviceLogin === 'none' || (!isForeign(request) && site.serviceTokens.isValid(cookieToken(request)));

/** No script can read it, and other sites can't have it sent with more than a link. */
export const serviceCookie = (token: string): string => `token=${token}; HttpOnly; SameSite=Lax`;

/**
 * Whether a page of somebody else has caused a request: browsers add the cookie to some of those, too. They tell it
 * in so many words only over HTTPS and on the same machine.
 */
export function isForeign(request: DemoRequest): boolean {
  const { origin, referer, 'sec-fetch-site': site } = request.incoming.headers;
  if (site !== undefined) return site !== 'same-origin' && site !== 'none';
  const page = origin ?? referer;
  return page !== undefined && !`${page}/`.startsWith(`${originOf(request)}/`);
}
