import { isPageRedirected } from '@brinmoor/chain/isPageRedirected';
import { _ } from '../core/texts';
import { mode } from '../core/types';
import { askToConfirm } from '../kit/modal/askToConfirm';
import { state } from '../state/state';
import { reloadAnyway, unsavedForms } from './askToLogOut';
import { hearOfLogin } from './hearOfLogin';
import { inRounds } from './inRounds';
import { createOwnService } from './ownService';
import { wantsLogin } from './wantsLogin';

/** Milliseconds between two looks, since what has been refused once is asked for again and again. */
const PERIOD = 10_000;

/** Takes back what the user has been asked since the log-in has ended. */
let question: AbortController | undefined;

/**
 * Leads to the log-in once that to the web service itself has ended, whichever request hears of it first. From there the way
 * leads back to the same screen, which stands in the address. The log-in to a proxy may lead elsewhere, so the user decides.
 */
export const returnToLogin: () => void = inRounds(PERIOD, async () => {
  await waitForEyes(); // by then, the user may have logged in in another window, and this one just goes on
  const own = createOwnService();
  const isWanted = await wantsLogin(own);
  if (isWanted === false) {
    await hearOfLogin();
    question?.abort();
    question = undefined;
    const { auth } = state.service ?? own;
    auth.token = own.auth.token; // that of a new log-in, where the web service leaves one for scripts to read
  } else if (isWanted && !isAdministering() && unsavedForms.size === 0) {
    location.reload();
  } else if (isWanted || question || (await isPageRedirected())) {
    question ??= askToLogIn();
    returnToLogin(); // looks again after the period, since nothing here may hear of the next log-in
  }
});

/** Who wants to stay may log in in another window, and save here after that. */
function askToLogIn(): AbortController {
  const asking = new AbortController();
  const text = _('Your log-in has ended. Log in again now? What you have not saved here will be lost.');
  askToConfirm(text, reloadAnyway, undefined, { confirmText: _('Log In'), until: asking.signal });
  return asking;
}

const isAdministering = () => state.modes.main === mode.configuration && !state.modes.isStandIn;

const waitForEyes = (): Promise<void> =>
  new Promise((resolve) => {
    if (document.hidden) document.addEventListener('visibilitychange', () => resolve(), { once: true });
    else resolve();
  });
