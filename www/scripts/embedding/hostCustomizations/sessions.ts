import { addressOf } from './Viewer';

/** Ends a log-in or a search. Unlike a script element, this request survives the page. */
function endSession(id: string | number): void {
  const address = addressOf(`logout.web?s=${encodeURIComponent(id)}`);
  fetch(address, { keepalive: true, mode: 'no-cors' }).catch(() => {}); // it ends by itself in time
}

const NONE = -1;
let followed: string | number = NONE;

/** Ends the search that the viewer has left. The host page changes `search` as well, and tells nobody. */
export function followSearch(): void {
  if (followed === window.search) return;
  if (followed !== NONE) endSession(followed);
  followed = window.search;
}

/** Ends a search that was found too late for the viewer. */
export const dropSearch = (id: string | number): void => {
  if (id !== NONE) endSession(id);
};

export function unloadViewer(): void {
  if (window.isUnloaded) return;
  window.isUnloaded = true;
  window.search = NONE;
  followSearch();
  if (window.s_I) endSession(window.s_I);
}
