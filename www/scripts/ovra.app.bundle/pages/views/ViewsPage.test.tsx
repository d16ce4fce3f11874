/*
 * Checks the views page in a browser, from its filter and folders to what a tap leaves in the
 * stores. Each test puts views into the stores, through a test site or through actions, then
 * renders the page and reads its rows, its dialogs or the state of the stores. That state outlives
 * a test, so it is reset before each one. Rows may change a moment after an action, which is why
 * they are polled and not read once.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import ViewActions from '../../actions/ViewActions';
import { ListTypes } from '../../libs/ListTypes';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { getServerKey } from '../../types/StoreUtils';
import { resetAllData } from '../../utils/storage/container';
import { ViewsPage } from './ViewsPage';

const { live } = PanelGroupTypes;
const ownView = { name: 'Morning Round', size: 4, items: [] };

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text and the open folders
});

/**
 * Pins the container to all four edges of a phone-sized viewport, which gives the page a definite
 * height whatever its content.
 */
async function openPage() {
  await page.viewport(390, 844);
  const { container } = render(<ViewsPage />);
  container.style.cssText = 'position: fixed; inset: 0';
}

const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const find = (name: string) => page.getByRole('button', { name, exact: true });
const type = (text: string) => userEvent.fill(page.getByLabelText('Filter', { exact: true }), text);
/**
 * Reads the rows in document order, those in open folders included, so one expected array checks
 * the order and the open folders together.
 */
const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);
const getPageId = () => ApplicationStore.getCurrentPageInfo().pageId;
const getLiveCameras = () => PanelStore.getCamerasArray(live).map(({ name }) => name);

test('the filter finds views by what their rows say, in folders that it opens', async () => {
  await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  ViewActions.updateClientView(ownView);
  await openPage();
  await see('Displaying 7 views.');
  await expect.poll(getRows).toEqual(['Morning Round', 'Everything', 'Outside', 'Inside']);

  // 'HALL system' spans two lines of a row, the name and the kind, and differs from them in case.
  // A folder that matches keeps what is in it, as Lorries keeps Deliveries. One that stays only
  // for a match further down counts just what is left: Outside says '1 folder' for 'lorries', but
  // '1 folder, 1 view' when its own text matches.
  const cases = [
    { typed: 'HALL system', found: ['Inside', 'Hall'], says: 'Displaying 1 of 7 views.' },
    { typed: 'lorries', found: ['Outside', 'Lorries', 'Deliveries'], says: '1 folder' },
    {
      typed: '1 folder',
      found: ['Outside', 'Gates and Yard', 'Lorries', 'Deliveries'],
      says: '1 folder, 1 view',
    },
    { typed: 'client view', found: ['Morning Round'], says: 'Displaying 1 of 7 views.' },
    { typed: 'cellar', found: [], says: 'No available views' },
  ];
  for (const { typed, found, says } of cases) {
    await type(typed);
    // All cases run in one test, so the message is needed to tell which typed text failed.
    await expect.poll(getRows, { message: typed }).toEqual(found);
    await see(says);
  }
});

test('a view takes the place of all that the live page shows', async () => {
  await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await openPage();
  // A tour is under way on the live group, so that its end can be put down to the tap on the view.
  TourActions.setTour({ id: live, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  await type('gates and yard');
  await find('Info').click();
  await find('OK').click();
  // Opening and closing the details must not count as a tap on the row around the button, or the
  // tour would be gone by now.
  expect(TourStore.getActiveTourId(live)).toBe('Round');

  await find('Gates and Yard').click();
  await expect.poll(getLiveCameras).toEqual(['Container Yard', 'Main Gate', 'Car Park West', 'Loading Dock']);
  expect(TourStore.getActiveTourId(live)).toBe(undefined);
  expect(getPageId()).toBe(PageTypes.live);
});

test.each([
  { where: 'behind one web service', services: ['http://shops.example'], alone: /^System View$/ },
  {
    where: 'each behind its own',
    services: ['http://north.example', 'http://south.example'],
    alone: /. - System View$/, // the other one may be away
  },
])("of two shops $where, either one's entrance can be opened, and is at hand from then on", async (given) => {
  const added = given.services.map((url) => addService(url));
  const shops = ['1', '2'].flatMap((id, index) => {
    // The remainder spreads the recorders over the services: with one service both get added[0],
    // with two each gets its own.
    const service = added[index % added.length];
    return service ? listRecorder(service, id).server : [];
  });
  // Stands in for a recorder's reply. Both shops get a view of the same name with the same item
  // id, so only the server tells the two apart.
  const listEntrance = (server: KZWEB2.Server) => {
    const items = [new KZWEB2.ViewSlotItem('3', server, KZWEB2.Camera)];
    ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, items, 1)], []);
  };
  for (const shop of shops) listEntrance(shop);
  const [first, second] = shops as [KZWEB2.Server, KZWEB2.Server];
  await openPage();
  await expect.poll(getRows).toEqual(['Entrance', 'Entrance']);
  // Both rows are called Entrance, so only the recorder's name in the second line can single one
  // out.
  await type('recorder 2');
  await expect.poll(getRows).toEqual(['Entrance']);
  await find('Entrance').click();
  const getShown = () => PanelStore.getCameras(live).map(({ camera }) => camera.serverKey);
  expect(getShown()).toEqual([getServerKey(second)]);

  // Cleared before the recent views are chosen, as the filter alone would already hide the first
  // shop's view and the next check would prove nothing.
  await type('');
  // The id has to be the one that ViewsPage gives its list, or the selection would go to another
  // list.
  UiStateActions.setListSelection({ id: 'views-page-list', selected: ListTypes.recent });
  const seeSecondAlone = async () => {
    await expect.poll(getRows).toEqual(['Entrance']);
    await expect.element(page.getByText(/Recorder 2 - System View$/)).toBeVisible();
  };
  await seeSecondAlone();

  // The next start, at which the other one answers first.
  ServerActions.disconnectServer(second);
  // The first shop's view is still listed at this point, but it must not pass for the recent one
  // because of its equal name.
  await expect.poll(getRows).toEqual([]);
  // Listing the view anew makes a new object, so the recent entry has to be found again by
  // something that lasts longer than the connection.
  listEntrance(second);
  await seeSecondAlone();
  ServerActions.disconnectServer(first);
  await expect.poll(getRows).toEqual(['Entrance']);
  await expect.element(page.getByText(given.alone)).toBeVisible();
});

test('a view of this device can be changed, and another one begun', async () => {
  ViewActions.updateClientView(ownView);
  await openPage();
  await find('Edit').click();
  expect(getPageId()).toBe(PageTypes.editView);
  expect(EditViewPageStore.getEditViewName()).toBe('Morning Round');
  expect(EditViewPageStore.getEditViewTarget()).toEqual(ownView);

  // The page was rendered by itself, so its toolbar is still there although the current page is
  // now the editor. Nothing of the view edited before may be left: the name becomes empty and the
  // size goes from 4 to 1.
  await find('Add View').click();
  expect(EditViewPageStore.getEditViewName()).toBe('');
  expect(EditViewPageStore.getEditViewTarget()).toEqual({ name: '', size: 1, items: [] });
});

test('the details name what each panel shows, where recorders fill it twice as well', async () => {
  const { server } = listRecorder(addService('http://gate.example'));
  const { Camera, AudioDevice, View, ViewFolder } = KZWEB2;
  const item = (type: KZWEB2.ViewItemKind, id: number, slot: number) =>
    new KZWEB2.ViewSlotItem(`${id}`, server, type, slot);
  const folder = new ViewFolder(0, '', 0);
  const gone = 99;
  // Panel 0 of Yard has to pass over the sound and a camera that is gone before it comes to Camera
  // 2, while Desk has only the sound to tell. Endless claims 1e12 panels, a length for which
  // Array.from would throw a RangeError, so its dialog opens only because the number is capped.
  const views = [
    new View(
      'Yard',
      folder,
      [item(AudioDevice, 1, 0), item(Camera, gone, 0), item(Camera, 2, 0), item(Camera, gone, 2)],
      3,
    ),
    new View('Desk', folder, [item(AudioDevice, 1, 0)], 1),
    new View('Endless', folder, [item(Camera, 2, 0)], 1e12),
  ];
  ViewActions.fetchViewsSuccess(server, views, [folder]);
  await openPage();
  const readDialog = async (index: number) => {
    await find('Info').nth(index).click();
    // The outer span of a line holds the inner ones, so a name turns up more than once in the
    // joined text, and the checks ask only whether it is contained.
    const lines = [...document.querySelectorAll('[role="dialog"] span')].map(
      ({ textContent }) => textContent,
    );
    // Closed before the next one is opened, since the spans are gathered from every dialog in the
    // document.
    await find('OK').click();
    return lines.join(' ');
  };
  expect(await readDialog(0)).toContain('Camera 2');
  expect(await readDialog(1)).toContain('Intercom');
  expect(await readDialog(2)).toContain('Camera 2');
});
