import { addressOf } from './Viewer';

/** Ends a log-in or a search. Unlike a script element, this request survives the page. */
export function endSession(id: string | number, service = addressOf('')): void {
  const address = `${service}logout.web?s=${encodeURIComponent(id)}`;
  fetch(address, { keepalive: true, mode: 'no-cors' }).catch(() => {}); // it ends by itself in time
}

const NONE = -1;
let followed: string | number = NONE;
/** The web service that has found it: the host page may have turned to another one. */
let home = '';

function endLeftSearch(): void {
  if (followed === window.search) return;
  if (followed !== NONE) endSession(followed, home);
  followed = window.search;
  home = addressOf('');
}

/** The host page changes `search` as well, and tells nobody. */
export function followSearch(): void {
  const isWayToLive = followed !== NONE && window.search === NONE;
  if (isWayToLive) window.vcrLive = true; // the host page's own function may not do that
  endLeftSearch();
}

/** Ends the search that is shown, for another one or for nothing. */
export function endSearch(): void {
  window.search = NONE;
  endLeftSearch();
}

/** Ends a search that was found too late for the viewer. */
export const dropSearch = (id: string | number): void => {
  if (id !== NONE) endSession(id);
};
