/*
 * Plays through what a user does on the live page and checks which cameras its panels show
 * afterwards. The tests send actions as the application does and read the result from
 * `PanelStore`, mostly as a string with one character for each panel: "45--" is a page with
 * cameras 4 and 5 and two free panels. Most begin with `fillPage`, which gives "0123" that nobody
 * has arranged, and then pick cameras, change the layout, let something pass over the page or lose
 * a recorder. `restart` stands between two steps where the outcome must also survive into the next
 * run.
 */
import { range } from 'es-toolkit';
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { LayoutTypes, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import { Camera, getListedKey } from '../../types/Camera';
import { GroupItemTypes } from '../../types/GroupTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { showCameraOnLive, showGroupOnLive, showOnLive, visitOnLive } from '../../utils/showOnLive';
import { getNextCameras, getPageableCameras } from '../aggregators/liveCameras';
import PanelStore from '../PanelStore';

const id = 'live';
/**
 * The gaps skip the second and third layout. The names are the numbers of panels, on which the
 * lengths of the expected strings depend.
 */
const [single, , , four, six, nine] = LayoutTypes;

beforeEach(() => {
  // The stores are shared by all tests in this module, so cameras, picks and recorders of one test
  // would otherwise reach the next.
  ApplicationActions.resetAllData();
});

/** The numbers of the cameras, by slot; `-` for a panel without one. */
const getShown = () =>
  range(PanelStore.getLayout(id).length)
    .map((slot) => PanelStore.getCameraForSlot(id, slot)?.camera.name.slice(-1) ?? '-')
    .join('');

/** A live page that has filled itself with the first four of six cameras. */
function fillPage() {
  const recorder = connectRecorder();
  PanelActions.fillPanels({ id, cameras: [0, 1, 2, 3].map(recorder.camera) });
  return recorder;
}

type Recorder = ReturnType<typeof connectRecorder>;

/**
 * The data goes through JSON, so only what can really be stored gets across: a Date or an
 * undefined field would not come back as it was. It has to be taken before the store is recycled,
 * and the recorder is listed again last, after the stored data has been loaded.
 */
function restart({ server }: Recorder): void {
  const stored = JSON.parse(JSON.stringify(PanelStore.toStorageData()));
  appFlux.recycle('PanelStore');
  PanelActions.loadStorageData(stored);
  listRecorder(server.service);
}

/**
 * `next` is worked out at each call, from what the page shows just then. It offers the cameras for
 * panels that the new layout would leave free.
 */
const choose = (layout: KZWEB2.Layout) => PanelActions.setLayout({ id, layout, next: getNextCameras() });
const scroll = () => {
  choose(ScrollViewLayoutType);
  PanelActions.setCameras({ id, cameras: getNextCameras().map((camera, slot) => ({ camera, slot })) });
};

test.each<{ what: string; happen: (recorder: Recorder) => void; shown: string }>([
  { what: 'are picked', happen: () => {}, shown: '4523' },
  { what: 'are picked in two runs', happen: restart, shown: '4523' },
  {
    what: 'are moved in between',
    // After the first pick the page is "4123", and the swap makes it "2143". Camera 5 then takes
    // the first panel from 2, not the third one, where the picked camera 4 is now: "5143".
    happen: () => PanelActions.swapPanels({ id, slot: 0, target: 2 }),
    shown: '5143',
  },
  { what: 'are picked around a layout', happen: () => [single, four].forEach(choose), shown: '4523' },
])('of two cameras that $what, both stay, and others make room', ({ happen, shown }) => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(4));
  happen(recorder);
  showCameraOnLive(recorder.camera(5));
  expect(getShown()).toBe(shown);
});

// The first four picks are on the page already and change only the order of picking. Then 4 takes
// the panel of 1, which gives "0423", and 5 takes that of 0, the next oldest pick: "5423".
test('where the user has picked every camera, the one that they have picked first makes room', () => {
  const { camera } = fillPage();
  for (const picked of [1, 0, 3, 2, 4, 5]) showCameraOnLive(camera(picked));
  expect(getShown()).toBe('5423');
});

// `seen` has one entry for each step of `play`. On six panels, 0 and 4 fill the two free ones
// behind "5321"; on nine, six cameras leave three panels without any.
test.each<{ how: string; play: ((recorder: Recorder) => void)[]; seen: string[] }>([
  {
    how: 'a smaller layout and back',
    play: [() => choose(single), () => choose(four)],
    seen: ['5', '5321'],
  },
  { how: 'a larger one and back', play: [() => choose(six), () => choose(four)], seen: ['532104', '5321'] },
  {
    how: 'a restart in between',
    play: [() => choose(single), restart, () => choose(four)],
    seen: ['5', '5', '5321'],
  },
  { how: 'the scroll view', play: [scroll, () => choose(four)], seen: ['0', '5321'] },
  {
    how: 'a restart in the scroll view',
    play: [scroll, restart, () => choose(nine)],
    seen: ['0', '-', '532104---'],
  },
])('no layout takes away a camera, nor leaves a panel white that could have one: $how', ({ play, seen }) => {
  const recorder = connectRecorder();
  PanelActions.setLayout({ id, layout: four });
  PanelActions.setCameras({
    id,
    cameras: [5, 3, 2, 1].map((index, slot) => ({ slot, camera: recorder.camera(index) })),
  });
  const shown = play.map((step) => {
    step(recorder);
    return getShown();
  });
  expect(shown).toEqual(seen);
});

// The picks make "4523", and clearing the first panel leaves "-523". The single panel therefore
// shows 5 instead of staying empty, and camera 4 is still away when there are four panels again.
test('a smaller layout shows what the user has kept, not what they have cleared', () => {
  const { camera } = fillPage();
  for (const index of [4, 5]) showCameraOnLive(camera(index));
  PanelActions.deleteCamera({ id, slot: 0 });
  choose(single);
  expect(getShown()).toBe('5');
  showCameraOnLive(camera(0));
  choose(four);
  expect(getShown()).toBe('0153');
});

/**
 * Panels that get no camera here stay free, so `turnTo(recorder, 4, 5)` shows "45--". `passing`
 * marks the page as something that nobody has arranged, which keeps the user's own arrangement
 * beneath it.
 */
const turnTo = ({ camera }: Recorder, ...shown: number[]) =>
  PanelActions.setCameras({
    id,
    cameras: shown.map((index, slot) => ({ camera: camera(index), slot })),
    passing: 'page',
  });
const stepTo = ({ camera }: Recorder, index: number) =>
  PanelActions.setView({
    id,
    view: new KZWEB2.View('Step'),
    layout: single,
    cameras: [{ camera: camera(index), slot: 0 }],
    isStep: true,
  });
const visit = ({ camera }: Recorder) => visitOnLive(single, [{ camera: camera(4), slot: 0 }]);

test.each<{ what: string; pass: (recorder: Recorder) => void }>([
  { what: 'a page of all cameras', pass: (recorder) => turnTo(recorder, 4, 5) },
  { what: 'a tour', pass: (recorder) => range(4, 6).map((index) => stepTo(recorder, index)) },
  { what: 'the cameras of a door', pass: visit },
  {
    what: 'a page of all cameras in other layouts',
    pass(recorder) {
      turnTo(recorder, 4, 5);
      // The last of these layouts has to be `four`, since the arrangement takes over the layout
      // that is chosen above it, and "5123" needs four panels.
      for (const layout of [single, six, four]) choose(layout);
    },
  },
  {
    what: 'all of these, with another layout, zoom and an event',
    pass(recorder) {
      const camera = recorder.camera(0);
      turnTo(recorder, 4, 5);
      stepTo(recorder, 5);
      choose(six);
      stepTo(recorder, 5);
      const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
      EventMonitoringActions.showEvent({ event, panels: { layout: single, cameras: [{ camera, slot: 0 }] } });
      stepTo(recorder, 3);
      EventMonitoringActions.restoreLive();
      // The end of the event brings back the tour step with camera 5 from before it, not camera 3,
      // whose step came while the event was shown.
      expect(getShown()).toBe('5');
      visit(recorder);
      PanelActions.setPanelRoi({ id, slot: 0, roi: { top: 1, left: 2, width: 3, height: 4 } });
    },
  },
])('what the user has arranged comes back after $what, also in the next run', ({ pass }) => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(5));
  pass(recorder);
  // Makes sure that something else really was on the page; otherwise the check after the return
  // would prove nothing.
  expect(getShown()).not.toBe('5123');
  ServerActions.performLogout(recorder.server, ServerLoginTypes.none);
  listRecorder(recorder.server.service);
  const stored = PanelStore.toStorageData();
  PanelActions.restoreArrangement();
  expect(getShown()).toBe('5123');
  // What is stored while something passes is already the arrangement beneath it, so bringing that
  // back changes nothing in the stored data. This is why the next run begins with it as well.
  expect(PanelStore.toStorageData()).toEqual(stored);
});

test('who has arranged nothing turns pages that last, with their free panels, and has the same one back after a tour', () => {
  const recorder = fillPage();
  turnTo(recorder, 4, 5);
  stepTo(recorder, 0);
  PanelActions.restoreArrangement();
  expect(getShown()).toBe('45--');
  restart(recorder);
  // `fillPanels` would put cameras into free panels that the application has filled itself. A page
  // that was turned to keeps its two free panels, even after a restart.
  PanelActions.fillPanels({ id, cameras: [0, 1, 2, 3].map(recorder.camera) });
  expect(getShown()).toBe('45--');
});

test.each<{ what: string; arrange: (recorder: Recorder) => void; shown: string; isOffered: boolean }>([
  {
    what: 'a camera that is picked for no panel joins what was arranged',
    // No panel is chosen, so the pick goes to the arrangement "5123" and not to the page "45--".
    // Camera 5 was picked and stays, 1 makes room, and nothing has been replaced that could be
    // offered again.
    arrange: ({ camera }) => showCameraOnLive(camera(4)),
    shown: '5423',
    isOffered: false,
  },
  {
    what: 'one that is picked for a panel joins what is there, and the user may go back',
    arrange({ camera }) {
      PanelActions.setSelectedPanelSlot({ id, slot: 2 });
      showCameraOnLive(camera(0));
    },
    shown: '450-',
    isOffered: true,
  },
  {
    what: 'who clears a panel arranges what is there, and may go back',
    arrange: () => PanelActions.deleteCamera({ id, slot: 0 }),
    shown: '-5--',
    isOffered: true,
  },
])('on another page, $what', ({ arrange, shown, isOffered }) => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(5));
  turnTo(recorder, 4, 5);
  arrange(recorder);
  expect(getShown()).toBe(shown);
  expect(PanelStore.getFormerArrangement() !== undefined).toBe(isOffered);
  // From here on the changed page is the arrangement itself, so a restart must bring back this one
  // and not the former "5123".
  restart(recorder);
  expect(getShown()).toBe(shown);
});

// Each case starts from "0123", so cameras that nobody has picked are there to make room. In the
// third case 3 comes out of hiding into the single panel, and 5 gets its old place: "5432" becomes
// "3452".
test.each<{ what: string; play: (recorder: Recorder) => void; shown: string }>([
  {
    what: 'those of a group, which has got more panels',
    play({ camera }) {
      choose(single);
      showGroupOnLive([5, 4, 3].map(camera));
      choose(four);
      showCameraOnLive(camera(2));
    },
    shown: '5432',
  },
  {
    what: 'two that were picked for a single panel',
    play({ camera }) {
      choose(single);
      for (const picked of [4, 5]) showCameraOnLive(camera(picked));
      choose(four);
    },
    shown: '5423',
  },
  {
    what: 'one that makes room for another of them',
    play({ camera }) {
      showGroupOnLive([5, 4, 3, 2].map(camera));
      choose(single);
      showCameraOnLive(camera(3));
      choose(four);
    },
    shown: '3452',
  },
  {
    what: 'one that was picked before the scroll view',
    play({ camera }) {
      showCameraOnLive(camera(5));
      scroll();
      showCameraOnLive(camera(4));
      choose(four);
    },
    shown: '4523',
  },
])('cameras that the user has picked stay while others can make room: $what', ({ play, shown }) => {
  play(fillPage());
  expect(getShown()).toBe(shown);
});

test('whoever talks to somebody else than the door that they hear still does once their arrangement is back', () => {
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
  const recorder = fillPage();
  const createDevice = (name: string) => new KZWEB2.AudioDevice(recorder.server, name, name, true, true);
  const [door, desk] = [createDevice('door'), createDevice('desk')];
  showCameraOnLive(recorder.camera(5));
  turnTo(recorder, 4, 5);
  // The door is heard while another page passes, and only then is the desk chosen. That choice has
  // to reach the arrangement beneath, or it would be lost with the page.
  EventMonitoringActions.hearEvent({ device: door });
  PanelActions.setAudioOutput({ id, audioDevice: desk });
  PanelActions.restoreArrangement();
  expect(PanelStore.getAudioOutput(id)).toBe(desk);
});

test.each<{ what: string; lose: (recorder: Recorder) => void }>([
  { what: 'web service is deleted', lose: ({ server }) => ServiceActions.deleteService(server.service) },
  { what: 'recorder is switched off', lose: ({ server }) => ServerActions.disableServer(server) },
])('a page whose $what fills itself with what is left', ({ lose }) => {
  const { camera } = connectRecorder();
  const other = listRecorder(addService('http://other.example'), '2');
  turnTo(other, 4, 5);
  lose(other);
  // Unlike a page that is merely left with free panels, one that has lost all its cameras may be
  // filled again.
  PanelActions.fillPanels({ id, cameras: [0, 1].map(camera) });
  expect(getShown()).toBe('01--');
});

test('a page with cameras of two recorders has those back whose recorder was switched off and on', () => {
  const first = connectRecorder();
  const other = listRecorder(addService('http://other.example'), '2');
  const shown = [...[0, 1].map(first.camera), ...[4, 5].map(other.camera)];
  PanelActions.setCameras({ id, cameras: shown.map((camera, slot) => ({ camera, slot })), passing: 'page' });
  ServerActions.disableServer(other.server);
  // The two panels stay free rather than closing up or being filled, so that 4 and 5 can return to
  // their own places.
  expect(getShown()).toBe('01--');
  ServerActions.enableServer(other.server);
  listRecorder(other.server.service, '2');
  expect(getShown()).toBe('0145');
});

test('who takes back what they had arranged has it whole, also what a layout hides, and though its recorder is away', () => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(5));
  choose(single);
  ServerActions.performLogout(recorder.server, ServerLoginTypes.none);
  turnTo(listRecorder(addService('http://other.example'), '2'), 4);
  // Clearing a panel makes the passing page the user's own and sets "5123" aside as the former
  // arrangement. Without this step there would be nothing for `takeBackArrangement` to take back.
  PanelActions.deleteCamera({ id, slot: 0 });
  PanelActions.takeBackArrangement();
  listRecorder(recorder.server.service);
  expect(getShown()).toBe('5');
  choose(four);
  expect(getShown()).toBe('5123');
  expect(PanelStore.getFormerArrangement()).toBeUndefined();
});

test('the arrangement beneath a page has the layout that is chosen there', () => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(5));
  choose(single);
  turnTo(recorder, 0);
  choose(four);
  // The page had only camera 0; the larger layout fills its free panels with the next ones. The
  // arrangement beneath was left with a single panel and must now show all four.
  expect(getShown()).toBe('0123');
  PanelActions.restoreArrangement();
  expect(getShown()).toBe('5123');
});

test('a larger layout shows no camera twice whose fisheye picture the user has straightened', () => {
  const { server, camera } = fillPage();
  const view = new KZWEB2.Camera(server, 'view');
  view.sourceCamera = camera(0).source as KZWEB2.Camera;
  view.digitalPtzType = 'panorama';
  PanelActions.setCamera({ id, camera: new Camera(view), slot: 0 });
  choose(six);
  // The straightened view has an id of its own but the same source as camera 0. If it were not
  // recognised as that camera, 0 would count as not shown and get one of the two new panels.
  expect(PanelStore.getCamerasArray(id).map(getListedKey)).toEqual(range(6).map((each) => camera(each).key));
});

test('who picks cameras for several panels of another page may still have back what they had arranged', () => {
  const recorder = fillPage();
  showCameraOnLive(recorder.camera(5));
  turnTo(recorder, 4, 5);
  // Two picks are needed: the first sets "5123" aside and makes the page the user's own. The
  // second must not put that page, "452-", in the place of what was set aside.
  for (const slot of [2, 3]) {
    PanelActions.setSelectedPanelSlot({ id, slot });
    showCameraOnLive(recorder.camera(slot));
  }
  PanelActions.takeBackArrangement();
  expect(getShown()).toBe('5123');
});

/** As the live page does. */
const fillByItself = () =>
  PanelActions.fillPanels({ id, cameras: getPageableCameras().slice(0, PanelStore.getLayout(id).length) });

test.each<{ what: string; lose: (service: KZWEB2.Service, recorder: Recorder) => void }>([
  { what: 'is switched off', lose: (_, { server }) => ServerActions.disableServer(server) },
  { what: 'goes with its web service', lose: (service) => ServiceActions.deleteService(service) },
])(
  'no panel stays white that nobody has arranged when a recorder $what, whatever the layout hides',
  ({ lose }) => {
    const service = addService('http://other.example');
    const other = listRecorder(service, '2');
    const { camera } = connectRecorder();
    // The other recorder has the first and third panel, so that the single layout shows one camera
    // that will be lost and hides another.
    PanelActions.fillPanels({ id, cameras: [other.camera(5), camera(0), other.camera(4), camera(1)] });
    choose(single);
    lose(service, other);
    fillByItself();
    expect(getShown()).toBe('0');
    choose(four);
    // Camera 0 has moved up to the first panel. Its old panel gets 2, the one of the lost camera
    // gets 3, and 1 is still in the fourth: "0231".
    expect(getShown()).toBe('0231');
  },
);

test('a group asks for no panels for cameras whose recorder is switched off', () => {
  const { camera } = fillPage();
  const { server, ...other } = listRecorder(addService('http://other.example'), '2');
  ServerActions.disableServer(server);
  const references = range(5).map((index) => ({ key: other.camera(index).key, type: GroupItemTypes.camera }));
  showGroupOnLive([], references);
  expect(getShown()).toBe('0123');
  // Six cameras would ask for more than four panels. The five that are away don't count, so the
  // layout stays and only 5 is shown.
  showGroupOnLive([camera(5)], references);
  expect(getShown()).toBe('5---');
});

test('a hidden camera that is picked comes back once, also where only a further stream of it may be seen', () => {
  const { server } = connectRecorder();
  const streams = range(6).map((index) => new KZWEB2.Camera(server, 10 + index, 0, `${index}`));
  // Stream 10 belongs to camera 0, stream 11 to camera 1, and so on. The names are the single
  // digits that `getShown` reads.
  for (const [parentId, stream] of streams.entries()) Object.assign(stream, { parentId });
  ServerActions.fetchCamerasSuccess(server, streams);
  PanelActions.fillPanels({ id, cameras: getPageableCameras().slice(0, 4) });
  choose(single);
  showCameraOnLive(new Camera(streams[1]));
  choose(four);
  // Camera 1 was hidden in the second panel. It changes places with 0 instead of being shown in
  // both the first panel and its old one.
  expect(getShown()).toBe('1023');
});

test('a panel that was in focus during a visit is no longer so in what the user has arranged', () => {
  const recorder = fillPage();
  visit(recorder);
  PanelActions.setFocusCamera({ groupId: id, camera: recorder.camera(4), slot: 0 });
  showOnLive((focus) => expect(focus).toBeUndefined());
});

test('what a layout hides is there also once the web service of all that it shows was deleted', () => {
  const { camera } = fillPage();
  const service = addService('http://other.example');
  showGroupOnLive([listRecorder(service, '2').camera(5), camera(4), camera(3), camera(2)]);
  choose(single);
  ServiceActions.deleteService(service);
  PanelActions.fillPanels({ id, cameras: [camera(0)] });
  // The user has arranged this page, so `fillPanels` leaves the empty panel alone. Only the change
  // of layout brings back 4, 3 and 2 in their places and fills the first panel with 0.
  expect(getShown()).toBe('-');
  choose(four);
  expect(getShown()).toBe('0432');
});
