import { subscribe } from '../core/bus';
import { type Sidebar, sidebar } from '../core/types';
import { loadPersistently } from '../kit/loadLate';

/** Milliseconds for which all lists are as new as the page. */
const START_TIME = 60_000;

/** Has all lists renewed that are on the screen. What that takes loads once the user does something, or the lists grow old. */
export function renewListsLate(): void {
  let section: Sidebar = sidebar.cameras;
  subscribe('sideBarChange', (opened) => {
    section = opened;
  });
  const begun = new AbortController();
  const begin = async () => {
    if (begun.signal.aborted) return;
    begun.abort();
    const late = await loadPersistently(
      () => import('./renewLists'),
      () => true,
    );
    late?.renewLists(section);
  };
  for (const act of ['pointerdown', 'keydown']) addEventListener(act, begin, { signal: begun.signal });
  setTimeout(begin, START_TIME);
}
