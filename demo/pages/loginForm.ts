import { escape as escapeMarkup } from 'es-toolkit';
import { pages } from '../../www/scripts/api-v2/head/pages';
import type { DemoReply, DemoRequest } from '../http';
import { issueServiceToken } from '../routes/serviceLogin';
import type { Site } from '../Site';
import { isForeign, serviceCookie } from './serviceCookie';
import { describeFailure, head, LOGIN_FAILED, showSmallPage } from './smallPage';

/**
 * The form for those who come with a browser. It posts to its own address, and so keeps what stands behind the "#": the
 * form's script puts that behind the path.
 */
export function showLoginForm(site: Site, { data }: DemoRequest, failure = ''): DemoReply {
  const path = (data.get('path') ?? pages.advanced).replace(/#.*/s, '');
  return showSmallPage({
    title: 'Log In',
    sheets: ['service-login'],
    scripts: ['scripts/servicePages/loginForm.js'],
    content: `${head(site.configuration.settings.basic.name)}
<main>
<h1>Log In</h1>
<form method="post" class="stack">
<label class="field">Username<input id="username" name="username" value="${escapeMarkup(data.get('username') ?? '')}" autocomplete="username"></label>
<label class="field">Password<input id="password" name="password" type="password" autocomplete="current-password"></label>
${describeFailure(failure)}
<input type="hidden" name="path" value="${escapeMarkup(path)}">
<button id="login" class="fill">Log in</button>
</form>
</main>`,
  });
}

/** Logs in to the web service and leads on to the page that was asked for. */
export function takeLoginForm(site: Site, request: DemoRequest): DemoReply {
  const issued = isForeign(request) ? undefined : issueServiceToken(site, request.data);
  if (!issued) return showLoginForm(site, request, LOGIN_FAILED);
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
