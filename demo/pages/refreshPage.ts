/*
 * Shows one camera's picture for the visitor that `s` stands for, and ends the session on a POST.
 * Whoever has no valid `s` is sent to the front page, as is everybody after the log-out. The page
 * carries `s` on in the picture's address and in a hidden field of the log-out form, and hands
 * address and period to its script.
 */
import { escape as escapeMarkup } from 'es-toolkit';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { byMethod, type DemoReply, type Route } from '../http';
import type { Site } from '../Site';
import { findVisitor, type Visitor, visibleCameras } from '../visitors';
import { showSmallPage } from './smallPage';

/** Seconds until the picture is loaded again. */
const PERIOD = 3;

/**
 * Relative, so that it leads to the front page under whatever directory the service answers.
 */
const toFrontPage: DemoReply = { status: 303, headers: { Location: './' } };

/** The picture of a recorder's first camera, until the log-out. */
export const refreshPageRoute = (site: Site): Route =>
  byMethod({
    GET: ({ data }) => {
      const visitor = findVisitor(site, data.get('s'));
      return visitor ? showPicture(visitor) : toFrontPage;
    },
    POST: ({ data }) => {
      site.sessions.end(data.get('s') ?? '');
      return toFrontPage;
    },
  });

function showPicture(visitor: Visitor): DemoReply {
  const { recorder, s } = visitor;
  // Cameras that are disabled or have no video are passed over, so this may be undefined even if
  // the visitor sees some.
  const camera = visibleCameras(visitor).find(({ disabled, hasNoVideo }) => !disabled && !hasNoVideo);
  // Without a camera this is undefined as well. The page then shows a sentence instead of a
  // picture, and its script gets an empty address and the period 0.
  const address =
    camera && `${urls.legacyGetFrame}?${new URLSearchParams({ s, camera: `${camera.id}`, w: '1280' })}`;
  const picture = address
    ? `<img id="Image" alt="${escapeMarkup(camera.name)}" src="${escapeMarkup(address)}">`
    : '<p>This system has no camera to show.</p>';
  return showSmallPage({
    title: camera?.name ?? recorder.name,
    sheets: ['refreshPage'],
    scripts: ['scripts/servicePages/refreshPage.js'],
    attributes: 'onload="BodyLoad()"',
    content: `<header class="bar">
<h1>${escapeMarkup(camera?.name ?? recorder.name)}</h1><p>${escapeMarkup(recorder.name)}</p>
<form method="post"><input type="hidden" name="s" value="${escapeMarkup(s)}"><button>Log out</button></form>
</header>
<main>${picture}</main>
<script>var u = ${asScript(address ?? '')}, r = ${address ? PERIOD : 0};</script>`,
  });
}

/** A text that stands in a script of the page, whatever it holds. */
const asScript = (text: string) => JSON.stringify(text).replaceAll('<', '\\u003c');
