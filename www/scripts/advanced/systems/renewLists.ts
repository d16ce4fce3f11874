import { renewWhileShown, type ShownList } from '@brinmoor/chain';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { mode, type Sidebar, sidebar } from '../core/types';
import { getLoadedSystems } from '../state/queries';
import { state } from '../state/state';
import { serviceLinks } from './serviceLinks';
import { listsOf } from './systemLists';

/**
 * Keeps all lists present that are on the screen, and begins anew with whatever the user opens.
 *
 * @param section of the left column, which is open now
 */
export function renewLists(section: Sidebar): void {
  const show = () => renewWhileShown(() => getShownLists(section));
  let stop = show();
  const open = () => {
    stop();
    stop = show();
  };
  subscribe('sideBarChange', (opened) => {
    section = opened;
    open();
  });
  subscribe('modeChange', open);
  // The tree beside the page has been there before, with all other systems.
  subscribe('loadConfigPage', (_name, id) => {
    const isMeant = ({ server }: SystemRecord) => server.id === id;
    renewWhileShown(() => getShownLists(section, getLoadedSystems().filter(isMeant)))();
  });
}

function getShownLists(section: Sidebar, loaded = getLoadedSystems()): readonly ShownList[] {
  const { systems, views, maps, groups } = serviceLinks;
  const lists = loaded.map(listsOf);
  const shown = [systems, ...lists.map(({ cameras }) => cameras)];
  // The pages of the configuration follow what they show, and its tree the cameras with their devices.
  if (state.modes.main === mode.configuration) shown.push(...lists.map(({ devices }) => devices));
  else shown.push(...lists.map(({ audio }) => audio));
  if (state.modes.main !== mode.search) shown.push(...lists.map(({ triggers }) => triggers));
  if (state.modes.main === mode.live) {
    const { items, view } = state.awaited; // what is gone may come back, and its place is the user's
    const hasMap =
      state.currentPanelItems.items.some((item) => item instanceof RecorderMap) ||
      [...items.values()].some(({ type }) => type === RecorderMap);
    if (section === sidebar.maps || hasMap) shown.push(maps);
    if (section === sidebar.views || view) shown.push(views);
    if (section === sidebar.groups) shown.push(groups);
  }
  return shown.flatMap((list) => list?.getShown() ?? []);
}
