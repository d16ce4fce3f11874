import { renewWhileShown, type ShownList } from '@brinmoor/chain/renewWhileShown';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { mode, type Sidebar, sidebar } from '../core/types';
import { getLoadedSystems } from '../state/queries';
import { state } from '../state/state';
import type { ListLink } from './Link';
import { serviceLinks } from './serviceLinks';
import { listsOf } from './systemLists';

/** Milliseconds for which all lists are as new as the page. */
const START_TIME = 60_000;

/**
 * Keeps all lists present that are on the screen, and begins anew with whatever the user opens. The start has just asked for them, so
 * this begins once the user does something, or the lists grow old.
 */
export async function renewLists(): Promise<void> {
  let section: Sidebar = sidebar.cameras;
  subscribe('sideBarChange', (opened) => {
    section = opened;
  });
  await new Promise((resolve) => {
    for (const act of ['pointerdown', 'keydown']) addEventListener(act, resolve, { once: true });
    setTimeout(resolve, START_TIME);
  });
  const show = () => renewWhileShown(() => getShownLists(section));
  let stop = show();
  subscribe('modeChange', () => {
    stop();
    stop = show();
  });
  // What stands beside a section or a page has been there before: of sixty systems, that would be hundreds of questions.
  subscribe('sideBarChange', () => renewWhileShown(() => getKnown(getSectionLists(section)))());
  subscribe('loadConfigPage', (_name, id) => {
    const isMeant = ({ server }: SystemRecord) => server.id === id;
    renewWhileShown(() => getShownLists(section, getLoadedSystems().filter(isMeant)))();
  });
}

type List = Pick<ListLink<never>, 'getShown'>;

const getKnown = (lists: readonly (List | undefined)[]): readonly ShownList[] =>
  [...new Set(lists)].flatMap((list) => list?.getShown() ?? []);

function getSectionLists(section: Sidebar): readonly (List | undefined)[] {
  const { views, maps, groups } = serviceLinks;
  if (section === sidebar.cameras) return getLoadedSystems().map((system) => listsOf(system).cameras);
  return [{ views, maps, groups }[section]];
}

function getShownLists(section: Sidebar, loaded = getLoadedSystems()): readonly ShownList[] {
  const { systems, views, maps } = serviceLinks;
  const lists = loaded.map(listsOf);
  const shown: (List | undefined)[] = [
    systems,
    ...lists.flatMap(({ cameras, triggers }) => [cameras, triggers]),
  ];
  // The pages of the configuration follow what they show, and its tree the cameras with their devices.
  if (state.modes.main === mode.configuration) shown.push(...lists.map(({ devices }) => devices));
  else shown.push(...lists.map(({ audio }) => audio));
  if (state.modes.main === mode.live) {
    const { items, view } = state.awaited; // what is gone may come back, and its place is the user's
    const hasMap =
      state.currentPanelItems.items.some((item) => item instanceof RecorderMap) ||
      [...items.values()].some(({ type }) => type === RecorderMap);
    shown.push(...getSectionLists(section));
    if (hasMap) shown.push(maps);
    if (view ?? state.shownView) shown.push(views); // somebody may change it
  }
  return getKnown(shown);
}
