/*
 * Runs the tours page in a browser with real stores, from the list through a tap to the cameras or
 * page that result. One test sets up two recorders with equal content and follows a tour through a
 * simulated restart; the other goes through filter, start and the recent list. The lists arrive
 * and are drawn with a delay, so most results are polled.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import ViewActions from '../../actions/ViewActions';
import { ListTypes } from '../../libs/ListTypes';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { getServerKey } from '../../types/StoreUtils';
import { TourManager } from '../../utils/managers/TourManager';
import { resetAllData } from '../../utils/storage/container';
import { ToursPage } from './ToursPage';

const { live: id } = PanelGroupTypes;

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text and the open folders
});

async function openPage() {
  await page.viewport(390, 844);
  const { container } = render(<ToursPage />);
  container.style.cssText = 'position: fixed; inset: 0';
}

const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);

test("of shops that were set up alike, either one's tour shows its own cameras, also after a restart", async () => {
  // Both recorders get a tour and a view of the same names; just the camera slot points to the
  // recorder itself, so the camera shown tells whose tour is running.
  const list = ({ server }: { server: KZWEB2.Server }) => {
    const item = new KZWEB2.ViewSlotItem('3', server, KZWEB2.Camera);
    const step = new KZWEB2.TourItem(1, 5, 'Entrance');
    TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Round', null, [step])], []);
    ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, [item], 1)], []);
  };
  const service = addService('http://shops.example');
  const [first, second] = [listRecorder(service, '1'), listRecorder(service, '2')];
  for (const shop of [first, second]) list(shop);
  // The manager has to exist before the tap, as it turns the active tour into cameras in the
  // panels; it is cleaned up even if the test fails.
  const manager = new TourManager();
  onTestFinished(() => manager.cleanup());
  await openPage();
  await expect.poll(getRows).toEqual(['Round', 'Round']);
  // The rows read alike, so the second is picked by position.
  await page.getByRole('button', { name: 'Round' }).nth(1).click();
  const getShown = () => PanelStore.getCameras(id).map(({ camera }) => camera.serverKey);
  await expect.poll(getShown).toEqual([getServerKey(second.server)]);

  // The data is taken while the tour runs; the steps after it clear tour, panels and recorder,
  // then load it as a new start would.
  const stored = TourStore.toStorageData();
  TourActions.removeTour(id);
  PanelActions.clearPanelGroup(id);
  ServerActions.disconnectServer(second.server);
  TourActions.loadStorageData(stored);
  // The first recorder's tour has the same name but must not be taken for the stored one, so
  // nothing is active until the second recorder is listed again.
  list(first);
  expect(TourStore.getActiveTour(id)).toBeUndefined();
  list(listRecorder(service, '2'));
  await expect.poll(getShown).toEqual([getServerKey(second.server)]);
});

test('a tour is found in its folder, leads the live page, and is at hand from then on', async () => {
  await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await openPage();
  const filter = page.getByLabelText('Filter', { exact: true });
  await userEvent.fill(filter, 'round');
  // The folder's name doesn't match the filter; it stays because a tour in it does.
  await expect.poll(getRows).toEqual(['Nights', 'Night Round']);

  await page.getByRole('button', { name: 'Night Round' }).click();
  // The id is made of the folder's name and the tour's, joined by a line break.
  expect(TourStore.getActiveTourId(id)).toBe('Nights\nNight Round');
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);

  await userEvent.fill(filter, '');
  // The id has to equal the one that the page gives its list. The recent tours come without their
  // folders, and the tour is among them because it was started above.
  UiStateActions.setListSelection({ id: 'tours-page-list', selected: ListTypes.recent });
  await expect.poll(getRows).toEqual(['Night Round']);
});
