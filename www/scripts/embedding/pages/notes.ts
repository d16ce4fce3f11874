/** What the log-in form and the browser client tell each other. */
import { logoutNoteOf, nameNoteOf } from '../../api-v2/head/loginNotes';
import { authLogout } from '../../api-v2/head/paths';

const LOGOUT = logoutNoteOf(location.pathname);
const NAME = nameNoteOf(location.pathname);

/** Makes a log-out now that the web service hasn't heard of yet, so that it doesn't end the next log-in. */
export const makeNotedLogout = withStorage(() => {
  if (!localStorage.getItem(LOGOUT)) return;
  void fetch(authLogout, { method: 'POST', keepalive: true });
  localStorage.removeItem(LOGOUT);
});

/**
 * Notes who logs in, before the web service has decided: once it lets the client in, that forgets what it keeps of anybody else.
 * Nobody is somebody else for a capital letter or a blank.
 */
export const noteName = withStorage((name: string) => {
  const note = JSON.stringify([name.trim().toLowerCase(), Date.now()]); // the time tells it from that of another window
  for (const storage of [localStorage, sessionStorage]) storage.setItem(NAME, note);
});

/** Whoever sees the form again in the same window was refused, and that must harm nobody. */
export const dropRefusedName = withStorage(() => {
  if (sessionStorage.getItem(NAME) === localStorage.getItem(NAME)) localStorage.removeItem(NAME);
});

/** Where the user has forbidden storage, there is nothing to tell: the client keeps nothing there either. */
function withStorage<Given extends unknown[]>(work: (...given: Given) => void): (...given: Given) => void {
  return (...given) => {
    try {
      work(...given);
    } catch {
      // The log-in itself needs none of it.
    }
  };
}
