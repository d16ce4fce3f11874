/** The log-in to the web service itself, which leads on to the page that was asked for. */
import { pages } from '../../api-v2/head/pages';
import { needCredentials } from './needCredentials';
import { dropRefusedName, makeNotedLogout, noteName } from './notes';

/** Marks a form in the history of its window once it has been sent. */
const SENT = 'sent';

/** Milliseconds between two looks. */
const PERIOD = 10_000;

needCredentials();

const path = document.querySelector<HTMLInputElement>('input[name="path"]');
if (path) {
  // Only the browser knows what stands behind the "#". After a reload, it may have put that back into the field already.
  if (location.hash) path.value = path.value.replace(/#.*/s, '') + location.hash;
  // Whoever sends somebody a link to this form mustn't choose another site to which it leads.
  if (!isOwn(path.value)) path.value = pages.advanced;
  setInterval(() => void goOn(path.value), PERIOD);
}

makeNotedLogout();
if (history.state !== SENT) dropRefusedName();

document.querySelector('form')?.addEventListener('submit', () => {
  history.replaceState(SENT, '');
  const username = document.querySelector<HTMLInputElement>('#username');
  if (username) username.value = username.value.trim(); // a blank may have been pasted with it
  noteName(username?.value ?? '');
});

// "Back" leads here from what the log-in has opened. To go on from here would show what was on the screen before that log-in.
addEventListener('pageshow', () => {
  if (history.state === SENT) history.forward();
});

function isOwn(address: string): boolean {
  const link = document.createElement('a');
  link.href = address;
  return link.origin === location.origin;
}

/** Goes on once the page that was asked for opens without this form: the user has logged in in another window. */
async function goOn(address: string): Promise<void> {
  const signal = AbortSignal.timeout(PERIOD);
  const page = await fetch(address, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  if (page?.ok) location.replace(address);
}
