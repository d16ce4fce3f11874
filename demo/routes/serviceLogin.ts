import { administrationToken } from '../administration/requireAdministrator';
import { toUtcText } from '../dates';
import { byMethod, type DemoRequest, type RouteTable, succeed } from '../http';
import { cookieToken, isForeign } from '../pages/serviceCookie';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import type { Token } from '../Tokens';

/** Who may log in to the web service itself, with their passwords. A capital letter makes nobody somebody else. */
const ACCOUNTS: ReadonlyMap<string | undefined, string> = new Map([
  ['operator', 'pä ss&1'],
  ['nightwatch', 'low tide 4'],
]);

/** What a client proves its log-in with, and what the log-in form has left with the browser. */
const tokensOf = (request: DemoRequest): string[] => [
  request.incoming.headers.authorization?.replace(/^Bearer /, '') ?? '',
  isForeign(request) ? '' : cookieToken(request),
];

/** A token for whoever has the right password. */
export function issueServiceToken(site: Site, data: URLSearchParams): Token | undefined {
  const password = ACCOUNTS.get(data.get('username')?.toLowerCase());
  return password && password === data.get('password') ? site.serviceTokens.issue() : undefined;
}

/** Log-ins to recorders share their path with the form for a log-in to the web service itself. */
export const isLoginForm = (data: URLSearchParams): boolean => !data.has('s') && !data.has('action');

/** The log-ins to the web service itself: through the Tessaly Manager, and to its settings. */
export const serviceLoginRoutes = (site: Site): RouteTable => ({
  auth: byMethod({
    GET: () =>
      succeed({
        type: site.serviceLogin,
        info: site.serviceLogin === 'qdm' ? { url: site.configuration.settings.externalAuth.url } : {},
      }),
    POST: ({ data }) => {
      const issued = issueServiceToken(site, data);
      if (!issued) throw new Refusal('Invalid user name or password');
      return succeed({ token: issued.token, expiration: toUtcText(issued.expiration) });
    },
  }),

  authLogout: (request) => {
    for (const token of tokensOf(request)) site.serviceTokens.revoke(token);
    return succeed();
  },

  serviceConfigToken: byMethod({
    POST: ({ data }) => {
      const { username, password } = site.configuration.settings.admin;
      const isRight = data.get('u') === username && data.get('p') === password;
      if (!isRight) throw new Refusal('Invalid user name or password');
      const { token } = site.administrationTokens.issue();
      const { administrationTokenIn: place } = site;
      // A script-wrapped reply shows no headers, so the token stands in the reply as well.
      return {
        body: { success: true, ...(place !== 'header' && { auth: token }) },
        headers: { ...(place !== 'body' && { 'X-Service-Authorization': token }) },
      };
    },
    DELETE: (request) => {
      site.administrationTokens.revoke(administrationToken(request));
      return succeed();
    },
  }),
});

/** What is answered before a log-in to the web service. Image elements and players can't prove one. */
const open: ReadonlySet<string> = new Set<keyof RouteTable>([
  'version',
  'service',
  'addresses',
  'auth',
  'authLogout',
  'serviceConfigToken',
  'video',
  'searchVideo',
  'speed',
  'step',
  'time',
  'legacyGetFrame',
  'searchSnapshot',
  'cachedThumbnail',
]);

/** The same, where a path is shared with other operations: what tells these from the rest. */
const openWith = new Map<string, (data: URLSearchParams) => boolean>([
  ['login', isLoginForm],
  ['thumbnail', (data) => data.has('frame')],
  ['map', (data) => data.has('map')],
  ['audio', (data) => data.has('a')],
  ['metadata', (data) => data.get('action') === 'frame'],
  ['videoexport', (data) => data.get('action') === 'download'],
]);

/** Refuses those who would have to log in to the web service first. */
export function requireServiceLogin(site: Site, name: string, request: DemoRequest): void {
  if (site.serviceLogin === 'none' || open.has(name) || openWith.get(name)?.(request.data)) return;
  // Its administrators may ask for its health without a further log-in, as for all else that concerns them.
  if (name === 'health' && site.administrationTokens.isValid(administrationToken(request))) return;
  if (!tokensOf(request).some((token) => site.serviceTokens.isValid(token))) {
    throw new Refusal('Log-in required', 401);
  }
}
