import { escape as escapeMarkup } from 'es-toolkit';
import { pages } from '../../www/scripts/api-v2/head/pages';
import type { DemoReply, DemoRequest } from '../http';
import { issueServiceToken } from '../routes/serviceLogin';
import type { Site } from '../Site';
import { asPage } from './asPage';
import { isForeign, serviceCookie } from './serviceCookie';

/** The form for those who come with a browser. It posts to its own address, and so keeps what stands behind the "#". */
export function showLoginForm({ data }: DemoRequest, failure = ''): DemoReply {
  return asPage(`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<title>Log In</title>
<h1>Log In</h1>
<form method="post">
${failure && `<p role="alert">${failure}</p>`}
<p><label>User name <input id="username" name="username" value="${escapeMarkup(data.get('username') ?? '')}" autocomplete="username" required></label></p>
<p><label>Password <input id="password" name="password" type="password" autocomplete="current-password" required></label></p>
<input type="hidden" name="path" value="${escapeMarkup(data.get('path') ?? pages.advanced)}">
<button id="login">Log In</button>
</form>
</html>`);
}

/** Logs in to the web service and leads on to the page that was asked for. */
export function takeLoginForm(site: Site, request: DemoRequest): DemoReply {
  const issued = isForeign(request) ? undefined : issueServiceToken(site, request.data);
  if (!issued) return showLoginForm(request, 'Login failed. Invalid username/password.');
  const headers = {
    Location: findOwnPage(request.data.get('path') ?? ''),
    'Set-Cookie': serviceCookie(issued.token),
  };
  return { status: 303, headers };
}

/** Whoever sends somebody a link to the form mustn't choose another site to which it leads. */
function findOwnPage(path: string): string {
  const [, rest = ''] = path.match(/^advanced\.web([?#].*)$/s) ?? [];
  const { search, hash } = new URL(`http://localhost/${rest}`); // encodes what no header can hold
  return `${pages.advanced}${search}${hash}`;
}
