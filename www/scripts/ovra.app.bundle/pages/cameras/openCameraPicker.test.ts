/*
 * Checks when a tap on a live panel leads to the camera picker. Each case connects a recorder with
 * certain rights, brings the panels into some state and then calls the handler directly, without
 * drawing anything. The outcome is read from the current page and the selected slot, which must
 * change together or not at all.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { Permission } from '../../types/Permission';
import { pickForEmptyPanel } from './openCameraPicker';

const { cameras, base } = Permission.live;
const id = 'live';
/**
 * Ends the wait for cameras that follows on connecting. Without it a panel counts as waiting,
 * which is a case of its own below.
 */
const clear = () => PanelActions.clearPanelGroup(id);

beforeEach(() => {
  ApplicationActions.resetAllData();
  // The page on which a tap without effect leaves the user.
  ApplicationActions.changePage(PageTypes.live);
});

test.each([
  { panel: 'an empty panel', right: cameras, prepare: clear, opened: true },
  { panel: 'a panel that shows a camera', isEmpty: false, right: cameras, prepare: clear, opened: false },
  { panel: 'a panel that still waits for its camera', right: cameras, prepare: () => {}, opened: false },
  { panel: 'an empty panel, without the right to live cameras', right: base, prepare: clear, opened: false },
  {
    panel: 'an empty panel that is being moved',
    right: cameras,
    prepare: () => [clear(), PanelActions.setEnableDnD(true)],
    opened: false,
  },
  {
    panel: 'an empty panel during the choice for a search',
    right: cameras,
    prepare: () => [clear(), PanelActions.setSelection({ id, selectionId: 'search' })],
    opened: false,
  },
])('a tap on $panel opens the camera picker: $opened', ({ isEmpty = true, right, prepare, opened }) => {
  const { camera } = connectRecorder(right);
  // Has to follow the connecting, which would otherwise set the panels up anew.
  prepare();
  pickForEmptyPanel(id, 2, isEmpty ? undefined : camera(1));
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  expect([pageId, PanelStore.getSelectedPanelSlot(id)]).toEqual(
    opened ? [PageTypes.cameras, 2] : [PageTypes.live, undefined],
  );
});
