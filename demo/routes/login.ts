import { errors } from '../../www/scripts/api-v2/head/errors';
import { byMethod, type DemoReply, type DemoRequest, type RouteTable, succeed } from '../http';
import { showLoginForm, takeLoginForm } from '../pages/loginForm';
import { Refusal } from '../Refusal';
import type { Session } from '../Sessions';
import type { Site } from '../Site';
import type { Recorder, User } from '../site/records';
import { findVisitor, visitorOf } from '../visitors';
import { describeRecorder } from './recorders';
import { isLoginForm } from './serviceLogin';

/** Log-ins to recorders, and their sessions. */
export const loginRoutes = (site: Site): RouteTable => ({
  login: byMethod({
    GET: (request) => {
      if (isLoginForm(request.data)) return showLoginForm(site, request);
      if (request.data.get('action') === 'verify') {
        if (site.refusesSessionChecks) throw new Refusal('Session expired');
        return succeed({ isValid: findVisitor(site, request.data.get('s')) !== undefined });
      }
      // Where a page can read nothing but scripts, the older client library sends the log-in itself in this way.
      if (request.query.has('callback') && request.data.has('u')) return logIn(site, request);
      visitorOf(site, request);
      return succeed();
    },
    POST: (request) => (isLoginForm(request.data) ? takeLoginForm(site, request) : logIn(site, request)),
  }),

  logout: (request) => {
    site.sessions.end(visitorOf(site, request).s);
    return succeed();
  },
});

/** Opens a session for whoever proves to be a user of the recorder; gives nothing for anybody else. */
export function openSession(
  site: Site,
  recorder: Recorder,
  { data, incoming }: Pick<DemoRequest, 'data' | 'incoming'>,
): { session: Session; user: User } | undefined {
  const user = findUser(site, recorder, data);
  const group = recorder.userGroups.find(({ name }) => name === user?.groupName);
  if (!user || !group) return undefined;
  const address = incoming.socket.remoteAddress ?? '';
  return { session: site.sessions.open({ recorder, username: user.name, group, address }), user };
}

function logIn(site: Site, request: DemoRequest): DemoReply {
  const { data } = request;
  const recorder = site.recorders.find(({ id }) => `${id}` === data.get('s'));
  if (!recorder) throw new Refusal('Unknown server');
  if (recorder.refusesWith) throw new Refusal('', recorder.refusesWith);
  const opened = openSession(site, recorder, request);
  if (!opened) return refuse(site, data);

  const { session, user } = opened;
  // Who has the log-in saved gets a token, which opens the recorder for them alone. Where there are no tokens, the web service
  // keeps the log-in itself, and from then on lets everybody in with it.
  const isSaved = data.get('save') === '1';
  if (isSaved && !givesTokens(site, recorder)) recorder.storedUser = user.name;
  return confirm(site, session, isSaved || data.has('token') ? issueLoginToken(site, user) : undefined);
}

function issueLoginToken({ secrets, loginTokens }: Site, user: User): string {
  const token = secrets.create(8);
  loginTokens.set(token, user);
  return token;
}

/** Whoever the password, the token of an earlier log-in or the web service itself vouches for. */
function findUser(site: Site, recorder: Recorder, data: URLSearchParams): User | undefined {
  if (data.has('auto_login')) return recorder.users.find(({ name }) => name === recorder.storedUser);
  const user = recorder.users.find(({ name }) => name === data.get('u'));
  const token = data.get('token');
  const isProved = token === null ? data.get('p') === user?.password : site.loginTokens.get(token) === user;
  return isProved ? user : undefined;
}

/** Whether a log-in is answered with more than its session. */
const givesTokens = (site: Site, { reports }: Recorder) => !site.isBefore('3.9') && reports !== 'nothing';

/** Recorders up to 3.0 answer with plain text, those up to 3.8 tell the session alone. */
function confirm(site: Site, { id, recorder, group }: Session, token: string | undefined): DemoReply {
  if (site.isBefore('3.1')) return { body: id };
  if (!givesTokens(site, recorder)) return { body: { sessionId: id } };
  return succeed({ sessionId: id, token, ...describeRecorder(recorder, group) });
}

/** Only a refused password has an HTTP status of its own. */
function refuse(site: Site, data: URLSearchParams): DemoReply {
  if (site.isBefore('3.1')) return { body: errors.login };
  throw new Refusal(errors.jsonLoginFailed, data.has('token') || data.has('auto_login') ? 200 : 403);
}
