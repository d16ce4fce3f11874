import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDepot } from '../../../../../test/browser/depot';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { Camera } from '../../types/Camera';
import { LiveFocusPtzPresetsPage } from './PtzPresetsPage';

beforeEach(forgetRun);

const renderPage = () =>
  render(
    <div style={{ width: 400, height: 600 }}>
      <LiveFocusPtzPresetsPage />
    </div>,
  );

test('presets are waited for, asked for again after a failure, kept through the next one, and lead back to the picture', async () => {
  const { demo, depot, fetchCamera } = await startDepot();
  const yard = await fetchCamera('yard');
  const camera = new Camera(yard);
  PanelActions.setCamera({ id: 'live', slot: 0, camera });
  PanelActions.setFocusCamera({ groupId: 'live', slot: 0, camera });
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  ApplicationActions.changePage(PageTypes.liveFocusPtzPresets);

  const presets = { path: KZWEB2.urls.ptz, method: 'GET' };
  await demo.hold(presets);
  const { unmount } = renderPage();
  await expect.element(page.getByText('Loading…')).toBeVisible();
  await expect.poll(() => demo.requests(KZWEB2.urls.ptz)).toHaveLength(1);
  await demo.setOffline(true);
  await expect.element(page.getByText('The presets could not be loaded.')).toBeVisible();
  await demo.release(presets);
  await demo.setOffline(false);
  await page.getByRole('button', { name: 'Try Again' }).click();
  await expect.element(page.getByText('Weighbridge')).toBeVisible();
  unmount();

  await demo.answer(presets, { status: 500 });
  const failed = nextAction(CameraActions.getPtzPresetsFailed);
  renderPage();
  await failed;
  const home = await demo.getPtzPosition(depot.id, yard.id);
  await page.getByRole('button', { name: 'Weighbridge' }).click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
  await expect.poll(() => demo.getPtzPosition(depot.id, yard.id)).not.toEqual(home);
});
