/*
 * Answers at the service's own address with links to both clients and, for a browser that is
 * logged in to the web service, a form for a single recorder. The form posts back to the same
 * address. A log-in that succeeds redirects to the picture page with an `s` that names the
 * recorder or a session; one that fails renders the same page again. `PASSTHROUGH` ties the two
 * halves together: the options carry the pair to the browser, and `enter` compares what comes back
 * with it.
 */
import { escape as escapeMarkup } from 'es-toolkit';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { byMethod, type DemoReply, type DemoRequest, type Route } from '../http';
import { openSession } from '../routes/login';
import type { Site } from '../Site';
import type { Recorder } from '../site/records';
import { isLoggedIn } from './serviceCookie';
import { describeFailure, head, LOGIN_FAILED, showSmallPage } from './smallPage';

/** Opens a recorder that needs no log-in. It is no account's: the page fills it in, and anybody can read it there. */
const PASSTHROUGH = { username: 'passthrough', password: 'no-account' };

/** What stands at the web service's own address: the ways into both clients, and to the picture of a single camera. */
export const loginPageRoute = (site: Site): Route =>
  byMethod({ GET: (request) => showLoginPage(site, request), POST: (request) => logIn(site, request) });

/**
 * An unknown recorder, a browser that isn't logged in to the web service and a wrong password all
 * end in an undefined `s`, and so in the same message.
 */
function logIn(site: Site, request: DemoRequest): DemoReply {
  const { data } = request;
  // Form data are texts, so the id is turned into one before it is compared.
  const recorder = site.recorders.find(({ id }) => `${id}` === data.get('s'));
  const s = recorder && isLoggedIn(site, request) ? enter(site, recorder, request) : undefined;
  if (!s) return showLoginPage(site, request, LOGIN_FAILED);
  // After a 303 the browser asks with GET, so that reloading the picture doesn't post the password
  // again.
  return { status: 303, headers: { Location: `${pages.refresh}?${new URLSearchParams({ s })}` } };
}

/** Gives what requests then call the recorder. */
function enter(site: Site, recorder: Recorder, request: DemoRequest): string | undefined {
  const { username, password } = PASSTHROUGH;
  // All three must hold. Somebody who gives another username for an open recorder goes through
  // `openSession` like everybody else.
  const isOpen =
    !recorder.needsLogin && request.data.get('u') === username && request.data.get('p') === password;
  // An open recorder is called by its own id and gets no session. Otherwise the id of the new
  // session stands for it, or undefined if none was opened.
  return isOpen ? `${recorder.id}` : openSession(site, recorder, request)?.session.id;
}

const ARROW = '<svg class="arrow" viewBox="0 0 24 24" aria-hidden="true"><path d="M8.5 5l7 7-7 7"/></svg>';

/**
 * Puts its arguments into the markup unescaped, so they have to be constants, as they are in both
 * calls below.
 */
const way = (
  address: string,
  name: string,
  text: string,
  drawing: string,
) => `<a class="way" href="${address}">
<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${drawing}"/></svg>
<span><b>${name}</b>${text}</span>${ARROW}
</a>`;

/**
 * Paths for the 24 by 24 view box in which `way` draws them.
 */
const DESKTOP = 'M2 4h20v13H2zM8 21h8M12 17v4';
const PHONE = 'M7 2h10v20H7zM11 19h2';

const PHONE_WITH_CAMERAS = `<svg class="phone" viewBox="0 0 160 300" aria-hidden="true">
<rect width="160" height="300" rx="18" fill="#1e262b"/><path fill="#007ac3" d="M8 20h144v24H8z"/>
<path stroke="#fff" stroke-width="2" d="M16 28h11m-11 4h11m-11 4h11"/>
<path fill="#9fb4bf" d="M8 46h144v108H8z"/><path fill="#69737a" d="M8 112h144v42H8z"/>
<path fill="#a04a3c" d="M14 82h46v34H14z"/><path fill="#3f6b84" d="M64 90h40v28H64z"/><path fill="#c99a3f" d="M108 78h38v40h-38z"/>
<path fill="#c9cdcf" d="M8 156h144v108H8z"/><path fill="#5a6267" d="M8 226h144v38H8z"/>
<path fill="#7e8a91" d="M18 176h36v50H18zm44 0h36v50H62zm44 0h36v50h-36z"/>
<path stroke="#7b858b" stroke-width="2" d="M60 284h40"/>
</svg>`;

/**
 * Serves both the GET, without a failure, and the POST that was refused. The form for a single
 * camera is left out for a browser that `logIn` would turn away anyway.
 */
function showLoginPage(site: Site, request: DemoRequest, failure = ''): DemoReply {
  const { name } = site.configuration.settings.basic;
  return showSmallPage({
    title: name,
    sheets: ['loginPage'],
    scripts: ['scripts/servicePages/loginPage.js'],
    attributes: 'class="loginBody"',
    content: `${head(name)}
<main class="loginPage">
<section class="browser">
<h1>In this browser</h1>
${way(pages.advanced, 'Tandrel Web Client', 'Live video, search and configuration.', DESKTOP)}
${isLoggedIn(site, request) ? describeForm(site, request, failure) : ''}
</section>
<section class="mobile">
<h2>On a phone or tablet</h2>
${way('index.html', 'Brinmoor Mobile', 'Cameras, doors and alerts wherever you are.', PHONE)}
${PHONE_WITH_CAMERAS}
</section>
<footer class="leftFooter">Web service ${site.version}</footer>
</main>`,
  });
}

/**
 * After a failure the recorder from the request stays chosen, but username and password have to be
 * entered again.
 */
const describeForm = (
  { recorders }: Site,
  { data }: DemoRequest,
  failure: string,
) => `<form method="post" class="stack">
<p>Or log in to see a single camera.</p>
<label class="field">System<select id="select" name="s">
${recorders.map((recorder) => describeOption(recorder, data.get('s') === `${recorder.id}`)).join('\n')}
</select></label>
<label class="field">Username<input id="u" name="u" autocomplete="username"></label>
<label class="field">Password<input id="p" name="p" type="password" autocomplete="current-password"></label>
${describeFailure(failure)}
<button class="fill">Log in</button>
</form>`;

function describeOption({ id, name, needsLogin }: Recorder, isChosen: boolean): string {
  const { username, password } = PASSTHROUGH;
  // This must be the pair that `enter` expects, which is why both read it from `PASSTHROUGH`.
  // Recorders that need a log-in get no pair at all.
  const pair = needsLogin
    ? 'data-passthrough="False"'
    : `data-passthrough="True" data-username="${username}" data-password="${password}"`;
  return `<option value="${id}" ${pair}${isChosen ? ' selected' : ''}>${escapeMarkup(name)}</option>`;
}
