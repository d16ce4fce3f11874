/*
 * Runs the page in a browser against demo web services and checks both what the user sees and what
 * the services receive. A test connects a site, adds displays, puts cameras or a tour on the live
 * page or offers a camera, then opens the page and sends. Time moves only as far as a test
 * advances it, while requests take real time, so results are awaited with `expect.poll` or
 * `expect.element`. Stores are shared between the tests and between several visits within one
 * test, which is why the order of unmounting, changing pages and opening again matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import TourActions from '../../actions/TourActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { VideoPushRegistrationMonitor } from '../../monitors/VideoPushRegistrationMonitor';
import { VideoPushStatusMonitor } from '../../monitors/VideoPushStatusMonitor';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import CameraStore from '../../stores/CameraStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { Permission } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { offerToDisplays } from '../../utils/offerToDisplays';
import { VideoPushTargetsPage } from './VideoPushTargetsPage';

/**
 * Advancing by `fast` brings the next question about a message's state, by `medium` the next fetch
 * of the displays.
 */
const { fast, medium } = UxConstants.interval;
const { live } = PanelGroupTypes;

/**
 * Without `exact`, "Wall" would also match the button "Full Screen on Wall".
 */
const find = (name: string) => page.getByRole('button', { name, exact: true });
const see = (text: string | RegExp) => expect.element(page.getByText(text)).toBeVisible();

/** What the only row says of its message, but for the time. */
const getState = () =>
  page
    .getByText(/^Status: /)
    .element()
    .textContent?.replace(/^Status: (\d+:\d+:\d+ [AP]M )?/, '');

/**
 * Takes the camera by its position on the recorder, and throws where there is none, so that a
 * changed demo site fails here and not in a later expectation.
 */
const cameraOf = (recorder: string, index = 0) => {
  const source = CameraStore.getSourceCameras(serverNamed(recorder))[index];
  if (!source) throw new Error(`There is no camera ${index} on ${recorder}.`);
  return new Camera(source);
};

/**
 * The monitors are mounted beside the page, because the tests need new displays and message states
 * to arrive while it is open.
 */
function openPage() {
  const opened = render(
    <>
      <VideoPushRegistrationMonitor />
      <VideoPushStatusMonitor />
      <VideoPushTargetsPage />
    </>,
  );
  // Filling the viewport gives header, list and footer a definite height to share.
  opened.container.style.cssText = 'position: fixed; inset: 0';
  return opened;
}

/** What was sent, but for the ids of displays. */
async function getSent(demo: Demo) {
  // Reads all requests so far, so a second message is found at index 1. The slash after the path
  // leaves out requests to the bare address, which is the one that lists displays.
  const requests = await demo.requests();
  const sent = requests.filter(
    ({ method, path }) => method === 'POST' && path.startsWith(`${urls.videopush}/`),
  );
  return sent.map(({ form }) => {
    // Form values are text: `type` is compared as '0' or '2', while `content` is parsed back into
    // a view, tour or list of settings.
    const { type, content = '' } = Object.fromEntries(form);
    return { type, content: JSON.parse(content) };
  });
}

/**
 * A click toggles, so the named displays must be unticked before. Sending unticks them again,
 * which lets a test call this twice for the same display.
 */
async function sendTo(...names: string[]) {
  for (const name of names) await find(name).click();
  await find('Send').click();
}

// Ticks, messages and offered content live in stores that outlast a test, so what an earlier run
// left has to go first.
beforeEach(forgetRun);

// `fetchesAfter` tells when the display fetches its message, with undefined for never. `polls` is
// how often the state is asked for in all: an unfetched message times out after 20 questions. In
// the last row the dropped connection is only tried again, and the refusal that follows ends the
// message as failed, which makes 2.
test.each([
  { what: 'has been fetched', answers: [], fetchesAfter: 0, state: 'Sent', polls: 1 },
  { what: 'nobody fetches', answers: [], fetchesAfter: undefined, state: 'Timeout Reached', polls: 20 },
  {
    what: 'the web service refuses to tell of',
    answers: [{ fault: 'drop' }, { body: { success: false } }],
    fetchesAfter: 0,
    state: 'Failed',
    polls: 2,
  },
] as const)('a message that $what ends as $state', async ({ answers, fetchesAfter, state, polls }) => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall', fetchesAfter);
  const states = `${urls.videopushMessage}/*`;
  // The prepared answers must be in place before sending, or the first question would get an
  // ordinary one.
  if (answers.length > 0) await demo.answer(states, ...answers);
  offerToDisplays(cameraOf('Harbour Depot'));
  openPage();
  await sendTo('Wall');
  // Each try moves time by one interval and then reads the row. An answer needs real time to
  // arrive, so a state usually shows on a later try than the one that asked for it.
  const poll = () => {
    vi.advanceTimersByTime(fast);
    return getState();
  };
  await expect.poll(poll).toBe(state);
  // One more interval passes after the final state: a monitor that still asked would push the
  // count above `polls`.
  vi.advanceTimersByTime(fast);
  await calmDown();
  const requests = await demo.requests();
  expect(requests.filter(({ path }) => path.startsWith(`${urls.videopushMessage}/`))).toHaveLength(polls);
  await expect.element(page.getByRole('log')).toHaveTextContent(`Wall: ${state}`);
});

test('what a web service out of reach has told counts as old, and nothing from it is no empty list', async () => {
  const { demo, service } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  // The address is lost before the page opens, so no list has ever been fetched and the page must
  // not claim that there are no displays.
  ServiceActions.performAddressSelectionError(service, 'silent');
  openPage();
  await see('Not Connected');
  ServiceActions.performAddressSelectionSuccess(service, { address: service.url(), type: 'external' });
  await see('No available targets');
  await demo.addDisplay('Wall');
  vi.advanceTimersByTime(medium);
  await expect.element(find('Wall')).toBeVisible();
  // Now a list is known, so the loss of the address makes it outdated instead of unknown.
  ServiceActions.performAddressSelectionError(service, 'silent');
  await see(`The targets of ${service.name} could not be updated.`);
});

test('displays are offered what they can show, and nothing stays chosen for the next visit', async () => {
  const { demo, service } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const other = await startDemo({ recorders: ['warehouse'], name: 'Elsewhere' });
  addService(other.url);
  // Both services must have finished starting, since the recorder "Warehouse" and its cameras are
  // looked up next.
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
  await demo.addDisplay('Wall');
  const elsewhere = serverNamed('Warehouse').service;
  await other.addDisplay('Tower'); // by the same id as the wall

  // The two cameras belong to different web services. The nearer one comes first in the view, so
  // its service becomes the one that is sent to.
  const [near, far] = [cameraOf('Harbour Depot', 1), cameraOf('Warehouse')];
  const cameras = [
    { camera: near, slot: 1 },
    { camera: far, slot: 2 },
  ];
  PanelActions.setCameras({ id: live, cameras });
  const { unmount } = openPage();
  await see(`Only what belongs to ${service.name} will be sent.`);
  await expect.element(find('Tower')).toHaveAttribute('aria-disabled');
  await sendTo('Wall');
  // The far camera is left out, but the layout of the live page and slot 1 of the near camera stay
  // as they were.
  await expect.poll(() => getSent(demo)).toMatchObject([{ content: { layout: 4, items: [{ slot: 1 }] } }]);
  await find('Full Screen on Wall').click();
  await expect.poll(async () => (await getSent(demo))[1]).toEqual({ type: '0', content: [0, 2, 1] });

  // Only the second service fails to list its displays; "Tower", known from before, has to stay in
  // the list beside the warning.
  await other.answer(urls.videopush, { status: 500 });
  vi.advanceTimersByTime(medium);
  await see(`The targets of ${elsewhere.name} could not be updated.`);
  await expect.element(find('Tower')).toBeVisible();
  const filter = page.getByLabelText('Filter', { exact: true });
  // No row contains this text, so the list looks empty although displays are known. The filter is
  // emptied again because "Wall" is needed below.
  await filter.fill('Lobby');
  await see('No available targets');
  await filter.fill('');

  // Sending had unticked "Wall", so this click ticks it. Unmounting then has to clear the tick, or
  // the next visit would begin with a chosen display.
  await find('Wall').click();
  unmount();
  openPage();
  await expect.element(find('Wall')).toHaveAttribute('aria-pressed', 'false');
  await expect.element(find('Send')).toBeDisabled();
  expect(await getSent(other)).toEqual([]);
  ServiceActions.deleteService(elsewhere);
  await expect.element(find('Tower')).not.toBeInTheDocument();
});

test('a chosen camera is what "Send" sends for as long as the way back leads to the choice', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  const [chosen, shown] = [cameraOf('Harbour Depot', 0), cameraOf('Harbour Depot', 1)];
  PanelActions.setCameras({ id: live, cameras: [{ camera: shown, slot: 0 }] });
  // Opens and leaves the page, visits the given pages, comes back and sends. The turn awaited in
  // between lets the deferred clean-up of the first visit run, which could otherwise untick a
  // display during the second.
  const sendAfter = async (...pages: PageType[]) => {
    const { unmount } = openPage();
    await expect.element(find('Wall')).toBeVisible();
    unmount();
    for (const visited of [...pages, PageTypes.videoPushTargetList]) ApplicationActions.changePage(visited);
    await nextTurn();
    const { unmount: close } = openPage();
    await sendTo('Wall');
    close();
  };
  // Lists the first camera of every message so far, so the second expectation holds the ids of
  // both messages.
  const getSentIds = async () => (await getSent(demo)).map(({ content }) => content.items[0].id);
  const [chosenId, shownId] = [chosen, shown].map((camera) => `${recorderCameraOf(camera)?.id}`);

  ApplicationActions.changePage(PageTypes.live);
  offerToDisplays(chosen);
  // Coming back from the cameras page keeps the choice. Passing through the live page, as below,
  // drops it, and the camera shown there is sent.
  await sendAfter(PageTypes.cameras);
  await expect.poll(getSentIds).toEqual([chosenId]);
  await sendAfter(PageTypes.cameras, PageTypes.live);
  await expect.poll(getSentIds).toEqual([chosenId, shownId]);
});

test('what is sent has the microphone that the user has chosen, also while they hear that of an event', async () => {
  HostDeviceActions.audioPlaybackSupported(true);
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  const [own, ofEvent] = AudioDeviceStore.getAllAudioDevices();
  if (!own || !ofEvent) throw new Error('Two microphones were expected.');
  PanelActions.setCameras({ id: live, cameras: [{ camera: cameraOf('Harbour Depot'), slot: 0 }] });
  PanelActions.setAudioInput({ id: live, audioDevice: own });
  EventMonitoringActions.hearEvent({ device: ofEvent });
  openPage();
  await sendTo('Wall');
  // The microphone follows the camera as second item. `{}` accepts any camera, while the length of
  // the list must match, so the event's microphone can't be there as well.
  await expect.poll(() => getSent(demo)).toMatchObject([{ content: { items: [{}, { id: own.id }] } }]);
});

test('a tour is sent by the whole path of its folders', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  // A tour outside a named folder would not show whether the path is sent.
  const tour = TourStore.getTours().find(({ folder }) => folder?.name);
  if (!tour) throw new Error('A tour in a folder was expected.');
  TourActions.setTour({ id: live, tour });
  openPage();
  await sendTo('Wall');
  // The history name has one line for each folder and a last one for the tour, which is cut off:
  // the lines North, Yard and Round would give North and Yard, behind the root.
  const folders = ['', ...TourStore.generateHistoryName(tour).split('\n').slice(0, -1)];
  await expect.poll(() => getSent(demo)).toEqual([{ type: '2', content: { name: tour.name, folders } }]);
});

test('where two web services have the same tours, one goes only to displays of its own', async () => {
  const { demo, service } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const twin = await startDemo({ recorders: ['depot'], name: 'Twin' });
  addService(twin.url);
  await demo.addDisplay('Wall');
  await twin.addDisplay('Tower');
  // Both services must have delivered tours, or there would be no namesake to confuse.
  const listTours = () => Object.values(TourStore.getState().tours).map(({ length }) => length > 0);
  await expect.poll(listTours).toEqual([true, true]);
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);

  TourActions.setTour({ id: live, tour: TourStore.getTours()[0] });
  const { unmount } = openPage();
  await expect.element(find('Wall')).not.toHaveAttribute('aria-disabled');
  await expect.element(find('Tower')).toHaveAttribute('aria-disabled');
  unmount();

  offerToDisplays(cameraOf('Harbour Depot'));
  openPage();
  await expect.element(find('Tower')).toHaveAttribute('aria-disabled');
  await see(`Only what belongs to ${service.name} will be sent.`);
});

test('of two tours that a display could not tell apart, only the panels are sent', async () => {
  const { demo, service } = await connectSite(
    { recorders: ['depot', 'warehouse'] },
    { useCredentials: false },
  );
  await demo.addDisplay('Wall');
  // Two recorders of one web service get a tour of the same name and no folder. A display receives
  // only the name, so `getLiveContent` has to pass over the active tour and take the panels.
  for (const name of ['Harbour Depot', 'Warehouse']) {
    const steps = [new KZWEB2.TourItem(1, 5, name)];
    TourActions.fetchToursSuccess(
      serverNamed(name),
      [new KZWEB2.Tour('Round', null, steps, '', service)],
      [],
    );
  }
  const own = cameraOf('Warehouse');
  PanelActions.setCameras({ id: live, cameras: [{ camera: own, slot: 0 }] });
  TourActions.setTour({ id: live, tour: TourStore.getTours().at(-1) });
  openPage();
  await sendTo('Wall');
  await expect
    .poll(() => getSent(demo))
    .toMatchObject([{ content: { items: [{ id: `${recorderCameraOf(own)?.id}` }] } }]);
});

test('what the user may not send is left out, and a tour with it is not sent at all', async () => {
  const { demo } = await connectSite({ recorders: ['depot', 'warehouse'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  const [tour] = TourStore.getTours();
  const [allowed, forbidden] = [cameraOf('Harbour Depot'), cameraOf('Warehouse')];
  const { base, cameras } = Permission.live;
  // The new group has only `base` and `cameras`, so it lacks the right to push. It is set before
  // the login is reported, so that whatever reacts to the login already finds it.
  const restrict = (name: string) => {
    const group = new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([base, cameras]));
    serverNamed(name).setPassthroughGroup(group);
    ServerActions.performLoginSuccess(serverNamed(name), ServerLoginTypes.none);
  };
  restrict('Warehouse');
  // The forbidden camera comes first, so choosing the service has to look past it to the allowed
  // one.
  const shown = [forbidden, allowed].map((camera, slot) => ({ camera, slot }));
  PanelActions.setCameras({ id: live, cameras: shown });
  const { unmount } = openPage();
  await see('What you may not send will be left out.');
  await sendTo('Wall');
  const allowedId = `${recorderCameraOf(allowed)?.id}`;
  await expect.poll(() => getSent(demo)).toMatchObject([{ content: { items: [{ id: allowedId }] } }]);

  unmount();
  // The content of the first visit is still stored and would be preferred to the tour; the way
  // through the live page drops it.
  for (const visited of [PageTypes.cameras, PageTypes.live]) ApplicationActions.changePage(visited);
  await nextTurn();
  restrict('Harbour Depot');
  // A tour that may not be sent does not fall back to the panels, so nothing is left to send.
  TourActions.setTour({ id: live, tour });
  openPage();
  await see('The live page shows nothing that could be sent.');
});

test('nothing can be sent once the only ticked display has gone', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  offerToDisplays(cameraOf('Harbour Depot'));
  openPage();
  await find('Wall').click();
  await expect.element(find('Send')).toBeEnabled();
  // The service no longer knows the display, which the page learns with the next fetch. The tick
  // alone must not keep "Send" enabled.
  await demo.forgetClients();
  vi.advanceTimersByTime(medium);
  await expect.element(find('Wall')).not.toBeInTheDocument();
  await expect.element(find('Send')).toBeDisabled();
});

test('a message has not failed whose web service takes too long to answer: its display may show it', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  offerToDisplays(cameraOf('Harbour Depot'));
  openPage();
  await expect.element(find('Wall')).toBeVisible();
  // A gateway timeout leaves open whether the message got through, hence an unknown state and not
  // a failed one. Only POST requests are answered so.
  await demo.answer({ path: `${urls.videopush}/*`, method: 'POST' }, { status: 504 });
  await sendTo('Wall');
  await expect.poll(getState).toBe('Unknown State');
});

test('a web service that has forgotten this device takes its second message', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await demo.addDisplay('Wall');
  offerToDisplays(cameraOf('Harbour Depot'));
  openPage();
  await expect.element(find('Wall')).toBeVisible();
  // The page still shows "Wall" from its last fetch, so the first message can be sent and is
  // refused.
  await demo.forgetClients();
  await sendTo('Wall');
  await expect.poll(getState).toBe('Failed');

  await demo.addDisplay('Tower');
  // The fetch replaces "Wall" with "Tower". That leaves one row with a status, which `getState`
  // needs, as `element()` throws on several matches.
  vi.advanceTimersByTime(medium);
  await sendTo('Tower');
  await expect.poll(getState).toBe('Transmitting');
});
