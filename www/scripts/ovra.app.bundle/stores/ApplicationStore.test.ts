/*
 * Runs `ApplicationStore` through the actions of a whole session: pages and the way back, the
 * agreement, pauses, stored data and backups, messages, and a backup file that is opened. Most
 * tests send a series of actions and then compare the page shown with the previous page, since the
 * two can change apart from each other. What a run leaves behind is forgotten before each test, so
 * each begins on the start page.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import TourActions from '../actions/TourActions';
import { OemContent } from '../libs/OemContent';
import { PageTypes } from '../libs/PageTypes';
import { UxConstants } from '../libs/UxConstants';
import { getViewLayout } from '../libs/video/PanelGroupUtils';
import ApplicationStore from './ApplicationStore';
import { getViewData } from './aggregators/View';

const emptyView = { layout: new KZWEB2.Layout(), cameras: [] };

const shownPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/** Counts the changes that the store announces. */
function watch() {
  // The listener is removed when the test ends, so callers need not unsubscribe.
  const onChange = vi.fn();
  onTestFinished(ApplicationStore.listen(onChange));
  return onChange;
}

/**
 * Call this before the action that is to meet the agreement. The text sits on an object that all
 * tests share, so it is set back afterwards, or later tests would be led to the agreement as well.
 */
function requireAgreement() {
  startFakePhone();
  OemContent.eula = 'Do no harm.';
  onTestFinished(() => {
    OemContent.eula = '';
  });
}

beforeEach(forgetRun);

test('a change of page closes what was open over the last one', () => {
  ApplicationActions.changePage(PageTypes.live);
  ApplicationActions.showMessageDialog({ message: 'Delete?' });
  ApplicationActions.showNavigationDrawer(true);

  ApplicationActions.changePage(PageTypes.cameras);

  expect(ApplicationStore.getMessageDialogData()).toBe(null);
  expect(ApplicationStore.getNavigationDrawerState()).toBe(false);
  expect(ApplicationStore.getPreviousPage()).toBe(PageTypes.live);
  ApplicationActions.changePage(PageTypes.configuration);
  // This shortens the way back without leaving the page: `cameras` drops out, so `live` is the
  // previous page while `configuration` stays on screen.
  ApplicationActions.resetBackButtonQueue();
  expect(ApplicationStore.getPreviousPage()).toBe(PageTypes.live);
  expect(shownPage()).toBe(PageTypes.configuration);
});

test('who may not watch live gets from a page of the menu back to the one that the start has opened', () => {
  // The live page is never opened here, so the way back has to end at the first page of the run.
  // Each reset drops the menu page visited before, and `searchSelection` is left.
  for (const page of [PageTypes.searchSelection, PageTypes.cameras, PageTypes.aboutsettingspage]) {
    ApplicationActions.changePage(page);
    ApplicationActions.resetBackButtonQueue();
  }
  expect(ApplicationStore.getPreviousPage()).toBe(PageTypes.searchSelection);
});

test('while an agreement is required, every way leads to it, until it is accepted', () => {
  requireAgreement();
  // An empty document holds no acceptance, so the start itself already ends at the agreement.
  ApplicationActions.loadStorageData({});
  expect(shownPage()).toBe(PageTypes.eula);
  ApplicationActions.changePage(PageTypes.live);
  expect(shownPage()).toBe(PageTypes.eula);

  ApplicationActions.setAcceptedEula(true);
  // Accepting leads to the splash screen, not to the live page that was asked for meanwhile: that
  // request is not made up for later.
  expect(shownPage()).toBe(PageTypes.splashScreen);
  ApplicationActions.changePage(PageTypes.live);
  expect(shownPage()).toBe(PageTypes.live);

  // A reset takes back the acceptance too, so the agreement is due again at once.
  ApplicationActions.resetAllData();
  expect(shownPage()).toBe(PageTypes.eula);
});

test('the search is left on a pause and when the connection is reset, and a resume changes no page', () => {
  // Three pages are needed: leaving the search must lead to the selection before it, not to the
  // live page at the beginning.
  const goToSearch = () => {
    ApplicationActions.changePage(PageTypes.live);
    ApplicationActions.changePage(PageTypes.searchSelection);
    ApplicationActions.changePage(PageTypes.search);
  };
  goToSearch();
  // `true` stands for the pause and `false` for the resume. The page is left at the pause already,
  // so the resume finds nothing to change.
  ApplicationActions.setRunState(true);
  expect(shownPage()).toBe(PageTypes.searchSelection);
  ApplicationActions.setRunState(false);
  expect(shownPage()).toBe(PageTypes.searchSelection);

  goToSearch();
  // A reset that names no connection type keeps the search open. Only the one with a type, two
  // lines on, leaves it.
  ApplicationActions.resetConnection({ enabledServices: [] });
  expect(shownPage()).toBe(PageTypes.search);
  ApplicationActions.resetConnection({ connectionType: 'wifi', enabledServices: [] });
  expect(shownPage()).toBe(PageTypes.searchSelection);
});

test('the pages of a search are left out of the way back once it has ended', () => {
  for (const page of [PageTypes.live, PageTypes.search, PageTypes.listSearch, PageTypes.cameraDetails]) {
    ApplicationActions.changePage(page);
  }
  // The way was live, search, list search, camera details. Both search pages drop out from the
  // middle, so the page before the details is now `live`.
  SearchActions.clearSearch();
  expect(ApplicationStore.getPreviousPage()).toBe(PageTypes.live);
  ApplicationActions.changePage(PageTypes.search);
  // This time the search is the page on screen. It must stay there, and the page before it is
  // still the camera details.
  SearchActions.clearSearch(); // as before the next search, which begins on the same page
  expect([ApplicationStore.getPreviousPage(), shownPage()]).toEqual([
    PageTypes.cameraDetails,
    PageTypes.search,
  ]);
});

test('a search that has failed is not on the way back', () => {
  for (const page of [PageTypes.live, PageTypes.searchSelection, PageTypes.search]) {
    ApplicationActions.changePage(page);
  }
  // Only the way back loses the page, and it stays on screen until the next change. After that
  // neither the failed search nor the selection itself lies between the selection and `live`.
  ApplicationActions.removePageFromHistory(PageTypes.search);
  expect(shownPage()).toBe(PageTypes.search);
  ApplicationActions.changePage(PageTypes.searchSelection);
  expect(ApplicationStore.getPreviousPage()).toBe(PageTypes.live);
});

test('nothing is announced when nothing has changed', () => {
  // The watch begins before the first action, as each one below asks for what is already so: the
  // start page, a running app, a connection, no dialog, an unknown message, a backup without a
  // part for this store, and a view that has nothing to cut.
  const onChange = watch();
  ApplicationActions.loadStorageData({});
  ApplicationActions.changePage(PageTypes.start);
  ApplicationActions.removePageFromHistory(PageTypes.search);
  ApplicationActions.setRunState(false);
  ApplicationActions.resetConnection({});
  ApplicationActions.setOfflineState(false);
  ApplicationActions.hideMessageDialog();
  ApplicationActions.deleteSnackbar('unknown');
  ApplicationActions.applyRestoreData({ settings: {} });
  PanelActions.setView({ ...emptyView, id: 'live', view: new KZWEB2.View() });
  expect(onChange).not.toHaveBeenCalled();

  // The counter-check: a real change does reach the listener, so the silence before it means
  // something.
  ApplicationActions.setOfflineState(true);
  expect(onChange).toHaveBeenCalledTimes(1);
});

/**
 * This is kept as text and must come back character for character, which is why the tests compare
 * the string itself.
 */
const DEFAULTS = '{"content": "{}"}';

test.each([
  { what: 'nothing', document: {}, accepted: false, dismissed: false, defaults: '' },
  { what: 'the defaults alone', document: { processedDefaultsFile: DEFAULTS }, defaults: DEFAULTS },
  { what: 'the dismissed message alone', document: { newAppDialogDismissed: true }, dismissed: true },
  { what: 'the agreement alone', document: { acceptedEula: true }, accepted: true },
  {
    what: 'everything',
    document: { acceptedEula: true, newAppDialogDismissed: true, processedDefaultsFile: DEFAULTS },
    accepted: true,
    dismissed: true,
    defaults: DEFAULTS,
  },
])('a document with $what is read back at the start', ({ document, ...kept }) => {
  // A row names only what differs from an empty document. The defaults here fill in the rest, so
  // each test also checks that one stored field does not set another.
  const { accepted = false, dismissed = false, defaults = '' } = kept;
  const expected = {
    acceptedEula: accepted,
    newAppDialogDismissed: dismissed,
    processedDefaultsFile: defaults,
  };
  ApplicationActions.loadStorageData(document);
  expect(ApplicationStore.toStorageData()).toEqual(expected);
});

test('a backup tells which defaults were applied, and does not skip the agreement', () => {
  ApplicationActions.setAcceptedEula(true);
  // The acceptance is left out of the export, so a backup cannot carry it to another device.
  expect(ApplicationStore.toExportData()).toEqual({});

  // Without this reset the acceptance from above would still hold, and the `false` expected below
  // could not show that the backup's `true` was ignored. Of its three fields only the applied
  // defaults are taken over.
  ApplicationActions.resetAllData();
  ApplicationActions.applyRestoreData({
    application: { acceptedEula: true, newAppDialogDismissed: true, processedDefaultsFile: DEFAULTS },
  });
  expect(ApplicationStore.toStorageData()).toEqual({
    acceptedEula: false,
    newAppDialogDismissed: false,
    processedDefaultsFile: DEFAULTS,
  });
});

test('messages wait for each other, and stay for the time they are given', () => {
  ApplicationActions.setSnackbar({ message: 'first' });
  ApplicationActions.setSnackbar({ message: 'second', timeout: 0 });
  // Messages outlast a change of page, unlike the dialog and the drawer in the first test.
  ApplicationActions.changePage(PageTypes.live);

  const first = ApplicationStore.getActiveSnackbar();
  // The first message names no time and gets the medium one. The second asks for 0 and must keep
  // it, so 0 may not be taken for a missing value.
  expect(first).toMatchObject({ message: 'first', timeout: UxConstants.timeout.medium });
  ApplicationActions.deleteSnackbar(first?.id ?? '');
  expect(ApplicationStore.getActiveSnackbar()).toMatchObject({ message: 'second', timeout: 0 });
});

test('a view that is cut to the screen is announced every time, in a tour only once', () => {
  startFakePhone();
  const layout = getViewLayout({ name: '', layout: 25 });
  // The tour runs in `videoPush` only, so `live` serves as the group without one in the same loop.
  TourActions.setTour({ id: 'videoPush', tour: new KZWEB2.Tour(), itemId: 'Round' });
  for (const id of ['live', 'videoPush', 'live', 'videoPush']) {
    PanelActions.setView({ id, layout, cameras: [], view: new KZWEB2.View() });
    PanelActions.setClientView({ id, layout, cameras: [], view: { name: '', size: 25, items: [] } });
  }
  const messages = ApplicationStore.getState().snackbars.map(({ message }) => message);
  expect(messages.filter((message) => message.includes('tour'))).toHaveLength(1);
  // `live` comes twice with two actions each, which makes four messages. The four actions for
  // `videoPush` add just one, as they belong to the same tour: five in all.
  expect(messages).toHaveLength(5);
});

// The limit lies at 25 panels. A camera in slot 24 makes a view of 25, which still fits, and slot
// 25 makes one of 26, which is cut. With `ScrollView` in its name, the same 26 panels are left
// whole.
test.each([
  { name: 'Hall', slot: 24, isCut: false },
  { name: 'Hall', slot: 25, isCut: true },
  { name: 'Hall ScrollView', slot: 25, isCut: false },
])('in a browser, a view "$name" with a camera in panel $slot is cut: $isCut', ({ name, slot, isCut }) => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1');
  const items = [new KZWEB2.ViewSlotItem('1', server, KZWEB2.Camera, slot)];
  // The size is the slot plus one, the smallest view that holds the camera, as slots count from 0.
  const view = new KZWEB2.View(name, new KZWEB2.ViewFolder(0, '', 0), items, slot + 1);
  PanelActions.setView(getViewData('live', view));
  expect(ApplicationStore.getState().snackbars).toHaveLength(isCut ? 1 : 0);
});

test('a backup that was opened is offered with its address, and one that comes too late is dropped', async () => {
  const demo = await startDemo({ anyOrigin: true });
  const address = `${demo.url}backup.vura`;
  // The answer has to be in place before the address is loaded, as the store's request goes to
  // this demo server.
  await demo.answer('backup.vura', { body: 'opened' });
  const offered = () => [ApplicationStore.getRestoreFile(), ApplicationStore.getRestoreFileUri()];

  ApplicationActions.loadRestoreFileUri(address);
  // The address is known at once, the content only when the request has been answered, hence the
  // polling after this.
  expect(offered()).toEqual(['', address]);
  await expect.poll(offered).toEqual(['opened', address]);

  // Content that comes with an address counts only if it is the address on offer. This one belongs
  // to another file, so it changes nothing.
  ApplicationActions.setRestoreFile('asked for earlier', `${demo.url}earlier.vura`);
  expect(offered()).toEqual(['opened', address]);
  // Content without an address is taken as it is, and clears the address of the file before, so
  // the two never belong to different files.
  ApplicationActions.setRestoreFile('given without an address');
  expect(offered()).toEqual(['given without an address', '']);

  ApplicationActions.removeRestoreFile();
  // The address was on offer earlier, but the offer has been withdrawn, so an answer that arrives
  // now must not bring it back.
  ApplicationActions.setRestoreFile('dismissed', address);
  expect(offered()).toEqual(['', '']);
});
