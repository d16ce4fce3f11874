import { subscribe } from '../core/bus';
import { type Sidebar, sidebar } from '../core/types';
import { loadPersistently } from '../kit/loadLate';

/** Milliseconds for which all lists are as new as the page. */
const START_TIME = 60_000;

/** Has all lists renewed that are on the screen. What that takes loads once the user does something, or the lists grow old. */
export async function renewListsLate(): Promise<void> {
  let section: Sidebar = sidebar.cameras;
  subscribe('sideBarChange', (opened) => {
    section = opened;
  });
  await new Promise((resolve) => {
    for (const act of ['pointerdown', 'keydown']) addEventListener(act, resolve, { once: true });
    setTimeout(resolve, START_TIME);
  });
  const late = await loadPersistently(() => import('./renewLists'));
  late?.renewLists(section);
}
