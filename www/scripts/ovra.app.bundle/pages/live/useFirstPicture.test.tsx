/*
 * Runs the hook in a component that draws nothing, with a recorder connected, and reads from the
 * panel store which slots of the live page have a camera.
 */
import { expect, test } from 'vitest';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import { noteListTime } from '../../actions/listings';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import PanelStore from '../../stores/PanelStore';
import { getServerKey } from '../../types/StoreUtils';
import { useFirstPicture } from './useFirstPicture';

const Filled = () => {
  useFirstPicture();
  return null;
};

test('a camera of an earlier run keeps its panel from others until it is known to be gone', async () => {
  const { server } = connectRecorder();
  // A stored camera holds slot 0 of 4, so at first only slots 1 to 3 are filled.
  const items = [{ index: 0, serverKey: getServerKey(server), item: 99, type: 1 }];
  PanelActions.loadStorageData({ current: { name: '', size: 4, items }, liveArrangement: 'filled' });
  render(<Filled />);
  const getSlots = () => PanelStore.getCameras('live').map(({ slot }) => slot);
  await expect.poll(getSlots).toEqual([1, 2, 3]);
  // Once two list times are noted, 0 and 60,000, the camera counts as gone and slot 0 is filled
  // too.
  for (const askedAt of [0, 60_000]) noteListTime(server, ServerActions.fetchCameras, askedAt);
  await expect.poll(getSlots).toEqual([0, 1, 2, 3]);
});
