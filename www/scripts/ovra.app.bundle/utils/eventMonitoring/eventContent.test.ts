/*
 * Checks what the live page shows while events come, overlap and end: which camera gets the last
 * panel, and what becomes of zoom, a closer look and the read marks meanwhile. connectSite sets up
 * a recorder whose links call for one view, raise sends an event, and pass moves the fake clock on
 * so that timers, promises and playback can catch up. A camera that would be left out takes the
 * last panel only, so the others keep their places.
 */
import { range } from 'es-toolkit';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { playLive } from '../../../../../test/browser/playLive';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { EventDisplay } from './EventDisplay';

const { VideoMotion, SoftTrigger, Default } = KZWEB2.EventMonitorLinkSourceTypes;
const { View } = KZWEB2.EventMonitorLinkTargetTypes;

beforeEach(() => {
  forgetRun();
  startFakePhone();
  fakeScreen(390, 844); // has nine panels
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance', 'Date'] });
  const display = new EventDisplay();
  onTestFinished(() => {
    // The display stops while the clock is still fake, so that none of its timers outlives the
    // test.
    display.stop();
    vi.useRealTimers();
  });
});

/** A recorder whose motion and triggers call for the view "Site" with its cameras: 0 to 11 unless told. */
function connectSite({ count = 12, types = [VideoMotion, SoftTrigger] as number[], keepsList = true } = {}) {
  const { server } = connectRecorder();
  const { cameras } = listView(server, count);
  // keepsList decides whether the profile's events stay in a list, and with it how an event comes
  // to count as seen.
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', keepsList, true);
  profile.events = types.map((type) => {
    const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '1', type);
    const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, 'Site', View);
    return new KZWEB2.EventMonitorLink(server.service, profile, `${type}`, source, target, 1, false, 60);
  });
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  StartupActions.completeStartup();
  return { server, cameras };
}

function listView(server: KZWEB2.Server, count: number) {
  const cameras = range(count).map((id) => new KZWEB2.Camera(server, id, 0, `${id}`, false, false, true));
  ServerActions.fetchCamerasSuccess(server, cameras);
  // Item n stands for camera n in slot n, so a number out of its place in an expected string shows
  // a camera that was brought in.
  const items = range(count).map((id) => new KZWEB2.ViewSlotItem(id, server, KZWEB2.Camera, id));
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Site', null, items, count)], []);
  return { cameras };
}

/** Has something raise an event, and tells which cameras the panels show then. */
async function raise(id: number, type: number = VideoMotion): Promise<string> {
  const link = EventMonitoringStore.getLink(`${type}`) ?? null;
  const event = new KZWEB2.EventMonitorLinkEvent(link, `${id}`);
  EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  return pass();
}

async function pass(milliseconds = 2000): Promise<string> {
  // With the default, 3.2 seconds pass in four steps. One single jump would leave no room for
  // promises and playback between a timer and what it leads to.
  for (const part of [0, 600, 600, milliseconds]) {
    vi.advanceTimersByTime(part);
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
    playLive();
  }
  return listShown();
}

const listShown = () =>
  PanelStore.getCameras('live')
    .map(({ camera }) => camera.name)
    .join(' ');

// The view as arranged shows 0 to 8. Camera 10 takes slot 8, the last one. If 3 comes next, it has
// a panel already, so 10 may stay; the same holds for a trigger, which no camera has raised. If 8
// comes next, it was the one to make way, so it gets slot 8 back from 10.
test.each<{ what: string; raisers: (number | 'trigger')[]; shown: string }>([
  { what: 'has a panel anyway', raisers: [3], shown: '0 1 2 3 4 5 6 7 8' },
  { what: 'would be left out', raisers: [10], shown: '0 1 2 3 4 5 6 7 10' },
  { what: 'is the next one', raisers: [10, 3, 11], shown: '0 1 2 3 4 5 6 7 11' },
  { what: 'is there beside the one before', raisers: [10, 3], shown: '0 1 2 3 4 5 6 7 10' },
  { what: 'has just made way', raisers: [10, 8], shown: '0 1 2 3 4 5 6 7 8' },
  { what: 'stays for a trigger', raisers: [10, 'trigger'], shown: '0 1 2 3 4 5 6 7 10' },
])('the view of an event shows the camera that has raised it, which $what', async ({ raisers, shown }) => {
  connectSite();
  for (const raiser of raisers) await (raiser === 'trigger' ? raise(10, SoftTrigger) : raise(raiser));
  expect(listShown()).toBe(shown);
});

test('once its event is over, the view of the default link is again as it was arranged', async () => {
  connectSite({ types: [Default, VideoMotion] });
  // The default link shows the view without any event having been raised, so this is the state to
  // come back to.
  expect(await pass()).toBe('0 1 2 3 4 5 6 7 8');
  expect(await raise(10)).toBe('0 1 2 3 4 5 6 7 10');
  expect(await raise(11)).toBe('0 1 2 3 4 5 6 7 11');
  // This takes 71.2 seconds in all, long enough for both events to end. For the default link, the
  // last panel doesn't keep 11 but goes back to 8.
  await pass(70_000);
  expect(await pass()).toBe('0 1 2 3 4 5 6 7 8');
});

test('a camera that the user may not watch takes nobody’s panel', async () => {
  const { cameras } = connectSite();
  // findPanel passes over a camera that the user may not watch, so 8 keeps the last panel.
  Object.assign(cameras[10] ?? {}, { isSearchOnly: true });
  expect(await raise(10)).toBe('0 1 2 3 4 5 6 7 8');
});

test('a camera has its panel also where its recorder lists it after the event', async () => {
  const { server, cameras } = connectSite();
  // Without listed cameras the view has nothing to show. The event must still count when they are
  // listed again, though no new one is raised.
  ServerActions.fetchCamerasSuccess(server, []);
  expect(await raise(10)).toBe('');
  ServerActions.fetchCamerasSuccess(server, cameras);
  expect(await pass()).toBe('0 1 2 3 4 5 6 7 10');
});

test('in a browser, the camera has a panel also where the view has more than the largest layout', async () => {
  window.phoneShell = undefined;
  connectSite({ count: 30 });
  // The largest layout has 25 panels, slots 0 to 24, so 28 takes slot 24 and camera 24 makes way.
  expect(await raise(28)).toBe([...range(24), 28].join(' '));
});

test('whoever has zoomed goes on with that when another camera comes in', async () => {
  connectSite();
  await raise(10);
  const roi = { top: 0, left: 0, width: 5000, height: 5000 };
  // Both slots lie outside the last panel, the only one that changes when 11 replaces 10.
  for (const slot of [0, 3]) PanelActions.setPanelRoi({ id: 'live', slot, roi });
  expect(await raise(11)).toBe('0 1 2 3 4 5 6 7 11');
  expect([0, 3].map((slot) => PanelStore.getRoiForSlot('live', slot))).toEqual([roi, roi]);
});

test('whoever looks closely at the camera of an event stays there when another one raises the next, and sees that afterwards', async () => {
  connectSite();
  await raise(10);
  const camera = PanelStore.getCameraForSlot('live', 8)?.camera;
  // Camera 10 sits in slot 8, the last panel, since its event brought it in.
  PanelActions.setFocusCamera({ groupId: 'live', slot: 8, camera });
  await raise(3);
  expect(PanelStore.getFocusCamera('live')?.camera.name).toBe('10');
  const getRead = () => EventMonitoringStore.getReceivedEvents().map(({ acknowledged }) => acknowledged);
  // The event of 3 is still unread: its panel exists, but the closer look at 10 hides it. Only
  // leaving that look lets it count as seen.
  expect(getRead()).toEqual([true, false]);
  PanelActions.setFocusCamera({ groupId: 'live' });
  await pass();
  expect(getRead()).toEqual([true, true]);
});

test('where no list holds it, whoever looks closely at another camera of the same view sees the event nevertheless', async () => {
  connectSite({ keepsList: false });
  await raise(10);
  const camera = PanelStore.getCameraForSlot('live', 8)?.camera;
  PanelActions.setFocusCamera({ groupId: 'live', slot: 8, camera });
  await raise(3);
  await pass();
  // No list would show the event later, so here the closer look has to end by itself.
  expect(PanelStore.getFocusCamera('live')).toBeUndefined();
  expect(EventMonitoringStore.getState().occurrences.at(-1)?.progress.kind).toBe('seen');
});

test('a digital-PTZ view that its recorder has made is no news: who looks at it closely goes on with that', async () => {
  const { server, cameras } = connectSite();
  // Camera 3 now has the view's only panel, slot 0, as a panorama.
  const items = [new KZWEB2.ViewSlotItem(3, server, KZWEB2.Camera, 0, KZWEB2.digitalPtzTypes.panorama)];
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Site', null, items, 1)], []);
  await raise(3);
  const [source] = cameras.slice(3);
  if (!source) throw new Error('There is no such camera.');
  // The made camera has an id of its own but points to camera 3 as its source. Panels are compared
  // by the listed key, so it must pass for the camera that the view names, or it would be replaced
  // and the closer look lost.
  const made = Object.assign(source.cloneCamera(), { id: 9001, sourceCamera: source });
  made.digitalPtzView = PanelStore.getCameras('live')[0]?.digitalPtzView;
  const camera = new Camera(made);
  PanelActions.createDigitalPtzForSlotComplete({ id: 'live', slot: 0, camera });
  PanelActions.setFocusCamera({ groupId: 'live', slot: 0, camera });
  await pass();
  expect(PanelStore.getFocusCamera('live')?.camera.key).toBe(camera.key);
});
