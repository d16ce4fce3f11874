/*
 * Decides whether a road answers a request itself, and with what; undefined lets the request
 * through. The redirect to HTTPS goes first, so a proxy deals only with what is left.
 */
import { addressOf, type DemoRequest, originOf } from '../http';
import type { Answer, Road } from '../steering';

const COOKIE = 'proxy=passed';

const LOGIN_PAGE = `<!doctype html>
<title>Proxy</title>
<h1>This network wants to know you</h1>
<form method="post"><button name="proxy">Log in</button></form>`;

/** What a client gets in place of the web service's answer, where the road doesn't let it through. */
export function answerOnTheWay({ leadsToHttps, proxy }: Road, request: DemoRequest): Answer | undefined {
  const { incoming, path, data } = request;
  const { url = '/', headers } = incoming;
  const [protocol, host] = originOf(request).split('://');
  if (leadsToHttps && protocol === 'http')
    return { status: leadsToHttps, headers: { Location: `https://${host}${url}` } };

  if (!proxy || headers.cookie?.includes(COOKIE)) return undefined;
  // Pressing the button posts `proxy`. Status 303 makes the browser fetch the same address again
  // by GET, now with the cookie.
  if (data.has('proxy'))
    return { status: 303, headers: { Location: url, 'Set-Cookie': `${COOKIE}; Path=/; HttpOnly` } };
  // The address itself shows the page, or the redirect would lead to itself forever.
  if (proxy === 'redirects' && path !== '') return { status: 302, headers: { Location: addressOf(request) } };
  return { body: LOGIN_PAGE };
}
