/** The log-in to the web service itself, which leads on to the page that was asked for. */
import { logoutNoteOf } from '../../api-v2/head/logoutNote';
import { authLogout } from '../../api-v2/head/paths';
import { needCredentials } from './needCredentials';

needCredentials();

// Only the browser knows what stands behind the "#". After a reload, it may have put that back into the field already.
const path = document.querySelector<HTMLInputElement>('input[name="path"]');
if (path && location.hash) path.value = path.value.replace(/#.*/s, '') + location.hash;

// A log-out that the web service hasn't heard of yet is made now, so that it doesn't end the next log-in.
const note = logoutNoteOf(location.pathname);
if (localStorage.getItem(note)) {
  void fetch(authLogout, { method: 'POST', keepalive: true });
  localStorage.removeItem(note);
}

/** Milliseconds between two looks. */
const PERIOD = 10_000;

/** Goes on once the page that was asked for opens without this form: the user has logged in in another window. */
async function goOn(address: string): Promise<void> {
  const signal = AbortSignal.timeout(PERIOD);
  const page = await fetch(address, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  if (page?.ok) location.replace(address);
}

if (path) setInterval(() => void goOn(path.value), PERIOD);
