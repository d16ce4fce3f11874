import { html, render } from 'lit-html';
import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import { isAnswered } from '../../api-v2/request/answers';
import type { Service } from '../../api-v2/Service';
import { publish } from '../core/bus';
import { _ } from '../core/texts';
import { askYesOrNo } from '../kit/modal/askYesOrNo';
import { getServersList } from '../state/queries';
import { state } from '../state/state';
import { stopAsking } from './ask';
import { reloadAnyway, unsavedForms } from './askToLogOut';
import { emptyStorage } from './emptyStorage';
import { endAllSessions } from './endLogin';
import { isStorageUsable, LOGOUT, readList, USER, writeList } from './localStore';
import { createOwnService } from './ownService';
import { deleteTokens } from './tokenVault';
import { isUnsavedElsewhere } from './unsavedEdits';
import { wantsLogin } from './wantsLogin';

/** Milliseconds that the log-in lasts on: without it, no window could end its sessions. */
const PARTING = 500;
/** Milliseconds after which the user is told that they are not logged out yet, and between two attempts. */
const PATIENCE = 3000;
/** Milliseconds after which an attempt counts as lost. */
const ANSWER_TIME = 10_000;

/** Whether a log-out is still to be made. */
const isNoted = () => readList(LOGOUT).length > 0;

let isLeaving = false;

/**
 * All windows of this browser go along with a log-out for as long as it is noted, since each has sessions of its own and would
 * go on showing video to whoever comes next. One that has slept finds no note any more, and leaves the next log-in alone. Where
 * somebody else has logged in without a log-out before, each begins anew for them.
 */
addEventListener('storage', ({ key, oldValue, newValue }) => {
  if (!newValue) return;
  if (key === LOGOUT && isNoted()) void leave();
  else if (key === LOGOUT || (key === USER && oldValue)) reloadAnyway();
});

/** Whether the page may start. A log-out that is yet to be made comes first. */
export function mayStart(): boolean {
  if (isNoted()) void leave();
  return !isLeaving;
}

/** Logs out of the web service, with all windows of this browser. Where something is unsaved in one of them, the user decides. */
export async function logOutOfService(): Promise<void> {
  const logOut = () => {
    writeList(LOGOUT, [true]);
    void deleteTokens();
    void leave(true);
  };
  if (unsavedForms.size > 0) askYesOrNo(_('You have unsaved changes. Continue?'), logOut);
  else if (await isUnsavedElsewhere())
    askYesOrNo(_('You have unsaved changes in another window. Continue?'), logOut);
  else logOut();
}

/**
 * Ends all sessions of this page and the log-in to the web service, however long that takes, and loads the page anew.
 *
 * @param isFirst whether the user has pressed "Logout" here, so that one attempt is made also where nothing can be noted
 */
async function leave(isFirst = false): Promise<void> {
  if (isLeaving) return;
  isLeaving = true;
  publish('clearLocalStorage');
  coverPage();
  stopAsking();
  const { service = createOwnService() } = state;
  service.auth.onUnauthorized = service.auth.onLost = undefined;
  for (const { id } of getServersList()) publish('logoutServer', id);
  await pause(PARTING);
  await endAllSessions();
  let end: 'ended' | 'refused' | undefined;
  for (; !end && (isFirst || isNoted()); isFirst = false) {
    end = await Promise.race([endServiceLogin(service), pause(ANSWER_TIME).then(() => undefined)]);
    if (!end) await pause(PATIENCE);
  }
  // The log-in form, which may be open in another window by now, makes a noted log-out too and takes the note away.
  if (isStorageUsable() && (end === 'ended' || isNoted())) {
    await deleteTokens(); // other windows may have stored something until they heard of it
    emptyStorage();
    // A user whom the web service has refused to log out is still the one before the next.
    if (end === 'ended' || (await wantsLogin(createOwnService()))) localStorage.removeItem(USER);
    localStorage.removeItem(LOGOUT);
  }
  reloadAnyway();
}

/**
 * Ends the log-in to the web service. Says nothing while that hasn't answered. Whatever else it says won't change by waiting. A
 * proxy may have answered for it, though.
 */
async function endServiceLogin({ auth }: Service): Promise<'ended' | 'refused' | undefined> {
  const status = await new Promise<ResponseStatus>((resolve) => auth.logout(resolve));
  if (status.success) return 'ended';
  if (!isAnswered(status)) return undefined;
  return new Promise((resolve) =>
    createOwnService().auth.getType(({ success }) => resolve(success ? 'refused' : undefined)),
  );
}

/** Nothing of what the page has shown is seen any more. */
function coverPage(): void {
  for (const element of document.querySelectorAll<HTMLElement>('body > *')) element.hidden = true;
  const notice = document.createElement('div');
  notice.className = 'startNotice';
  notice.role = 'status';
  document.body.append(notice);
  const draw = (text = '') =>
    render(html`<span class="spinner" aria-hidden="true"></span><p>${text}</p>`, notice);
  draw();
  const text = _(
    'You are not logged out yet, because the web service does not answer. This will follow as soon as it does.',
  );
  setTimeout(() => draw(text), PATIENCE);
}

/** Ends sooner when the network is back. */
const pause = (time: number): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, time);
    addEventListener('online', () => resolve(), { once: true });
  });
