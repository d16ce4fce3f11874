/*
 * Fills a panel group and the live group through the actions, presses the button that is rendered
 * for the first, and reads the stores to see what the press has done to both, to the tour and to
 * the page.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { PanelGroupLiveButton } from './PanelGroupLiveButton';

test('the cameras of a device take the place of the live ones, as they are arranged, of a tour and of the one in focus', async () => {
  const { camera } = connectRecorder();
  const id = 'doorAssociations';
  const cameras = [0, 1].map((slot) => ({ camera: camera(slot), slot }));
  PanelActions.setLayout({ id, layout: LayoutTypes[1] });
  PanelActions.setCameras({ id, cameras });
  // The live group gets a camera, a focus and a tour of its own first. Without them the checks for
  // undefined below would pass even if the button cleared nothing.
  PanelActions.setCameras({ id: 'live', cameras: [{ camera: camera(5), slot: 3 }] });
  PanelActions.setFocusCamera({ groupId: 'live', camera: camera(5), slot: 3 });
  TourActions.setTour({ id: 'live', tour: new KZWEB2.Tour('Round'), itemId: 'Round' });

  render(<PanelGroupLiveButton panelGroupId={id} />);
  await page.getByRole('button', { name: 'View in Live' }).click();
  // The group that the cameras come from is checked as well, since showing them elsewhere must
  // leave it as it was.
  for (const group of ['live', id]) {
    expect(PanelStore.getLayout(group)).toBe(LayoutTypes[1]);
    expect(PanelStore.getCameras(group)).toEqual(cameras);
  }
  expect(TourStore.getActiveTourId('live')).toBe(undefined);
  expect(PanelStore.getFocusCamera('live')).toBe(undefined);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('live');
});
