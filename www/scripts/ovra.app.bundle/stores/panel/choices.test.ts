/*
 * Checks how long the live page's panel 0 stays the chosen one while its menu opens and closes, a
 * camera is picked and pages change. Each case runs its steps through the real actions, then asks
 * the store for the slot.
 */
import { beforeEach, expect, test } from 'vitest';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import { openEntry } from '../../navigationdrawer/openEntry';
import { openCameraPicker } from '../../pages/cameras/openCameraPicker';
import PanelStore from '../PanelStore';

const id = 'live';
const { cameras, live, servers, videoPush } = PageTypes;

beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.changePage(live);
});

function openMenu() {
  PanelActions.setSelectedPanelSlot({ id, slot: 0 });
  ApplicationActions.setContextMenuDisplay(true);
}

const closeMenu = () => ApplicationActions.setContextMenuDisplay(false);

/** As the menu does it. The live page, which goes, closes the menu once more. */
function pickForPanel() {
  // Closing the menu alone drops the choice, as the "Cancel" case expects, so the picker is given
  // the panel again, and the second closing must leave that choice alone.
  openMenu();
  closeMenu();
  openCameraPicker(id, 0);
  closeMenu();
}

// A case without `chosen` expects `undefined`, which `toBe` keeps apart from slot 0, though both
// are falsy.
test.each<{ when: string; steps: readonly (() => void)[]; chosen?: number }>([
  { when: 'at the start', steps: [] },
  { when: 'while its menu is open', steps: [openMenu], chosen: 0 },
  { when: 'after "Cancel"', steps: [openMenu, closeMenu] },
  { when: 'while its camera is picked', steps: [pickForPanel], chosen: 0 },
  {
    when: 'while others show something in between',
    steps: [pickForPanel, () => ApplicationActions.changePage(videoPush)],
    chosen: 0,
  },
  { when: 'after the way back', steps: [pickForPanel, () => ApplicationActions.changePage(live)] },
  {
    when: 'after a way through the drawer',
    steps: [pickForPanel, ...[servers, cameras].map((page) => () => openEntry({ page, name: '' }))],
  },
])('$when, the chosen panel is $chosen', ({ steps, chosen }) => {
  for (const step of steps) step();
  expect(PanelStore.getSelectedPanelSlot(id)).toBe(chosen);
});
