import { unsavedForms } from './askToLogOut';
import { LOGOUT } from './localStore';

/** Milliseconds that a busy window has for its answer. One that sleeps gives none. */
const PATIENCE = 500;

const QUESTION = 'Is anything unsaved?';
const YES = 'yes';

const openChannel = () => new BroadcastChannel(LOGOUT);

/** Has this window answer whoever is about to log out of the web service. */
export function answerAboutEdits(): void {
  const channel = openChannel();
  channel.onmessage = ({ data }) => {
    if (data === QUESTION && unsavedForms.size > 0) channel.postMessage(YES);
  };
}

/** Whether another window of this browser holds something unsaved. This one would answer as well: look there first. */
export async function isUnsavedElsewhere(): Promise<boolean> {
  const channel = openChannel();
  const isAny = await new Promise<boolean>((resolve) => {
    channel.onmessage = ({ data }) => data === YES && resolve(true);
    channel.postMessage(QUESTION);
    setTimeout(resolve, PATIENCE, false);
  });
  channel.close();
  return isAny;
}
