/*
 * Fills the stores through actions and then checks the recent, frequent and live lists that are
 * worked out from them: their order, their cut after ten items and how duplicates fall together.
 * The usual path is to create a recorder, report what it has, and then record uses or put cameras
 * on the live page. The stores are shared by the tests, so they are reset before each one. History
 * depends on the time of each use, which is why the date is faked and moved by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import AssociationActions from '../../actions/AssociationActions';
import CameraActions from '../../actions/CameraActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HistoryActions from '../../actions/HistoryActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import type { HistoryItemType } from '../../libs/HistoryItemTypes';
import { ListSortTypes } from '../../libs/SortUtils';
import { getViewLayout } from '../../libs/video/PanelGroupUtils';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { Camera } from '../../types/Camera';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import * as Lists from './ListSelectionUtils';

const { alphabetical, reverseAlphabetical } = ListSortTypes;
const { door, lock, reader, rex, partition, zone } = KZWEB2.securityIntegrationsSensorType;
const { audioInput, securityIntegrations } = KZWEB2.associationType;

beforeEach(() => {
  // Only the date is faked, so real timers and promises go on working while a test moves the
  // clock.
  vi.useFakeTimers({ toFake: ['Date'] });
  ApplicationActions.resetAllData();
  // Vitest runs a function returned from here after the test, so the faked date doesn't leak into
  // the next one.
  return () => vi.useRealTimers();
});

const createRecorder = (id?: string) => listRecorder(addService('http://site.test/'), id);

/** Records uses on a recorder, one each second. */
function use(server: KZWEB2.Server, itemType: HistoryItemType, ...ids: readonly (string | number)[]) {
  for (const itemId of ids) {
    // The clock moves before each use, so no two share a time and the order of the ids is the
    // order of use. An id given twice counts as two uses.
    vi.advanceTimersByTime(1000);
    HistoryActions.addItem({ key: getServerKey(server), itemId, itemType });
  }
}

const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name);
const idsOf = (items: readonly { id: string | number }[]) => items.map(({ id }) => id);

test('the ten that were used last or most come first, or in the order of their names', () => {
  const { server } = createRecorder();
  // Twelve are two more than a list holds. The names switch between "gate" and "Gate", so a sort
  // that minds case would put the odd ids apart from the even ones.
  const cameras = Array.from(
    { length: 12 },
    (_, id) => new KZWEB2.Camera(server, id, 0, id % 2 ? `gate ${id}` : `Gate ${id}`),
  );
  ServerActions.fetchCamerasSuccess(server, cameras);
  // Camera 0 is used twice but before all others, so it leads the frequent list and is missing
  // from the recent one.
  use(server, 'camera', 0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11);
  expect(idsOf(Lists.recentCameras())).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2]);
  // Cameras 1 to 11 tie at one use each, and the later use wins. After camera 0 there is room for
  // nine, 11 down to 3.
  expect(idsOf(Lists.frequentCameras())).toEqual([0, 11, 10, 9, 8, 7, 6, 5, 4, 3]);
  // The cut comes before the sort: these are the ten most recent, not the first ten names. Names
  // compare as text, so 10 and 11 precede 2.
  expect(idsOf(Lists.recentCameras(alphabetical))).toEqual([10, 11, 2, 3, 4, 5, 6, 7, 8, 9]);
  expect(idsOf(Lists.recentCameras(reverseAlphabetical))).toEqual([9, 8, 7, 6, 5, 4, 3, 2, 11, 10]);
});

/** Lists sensors by id, kind and what they contain, on one device. */
function listSensors(server: KZWEB2.Server, deviceId: number, ...sensors: [number, number, number[]?][]) {
  const device = new KZWEB2.SecurityIntegrationsDevice(server, deviceId);
  SecurityIntegrationsActions.fetchSensorsSuccess(
    device,
    sensors.map(([id, type, inputs]) => {
      const sensor = new KZWEB2.SecurityIntegrationsDeviceSensor(device, id, `Sensor ${id}`, type);
      // The inputs are ids, not sensors, so an id may also name a sensor that is listed on another
      // device.
      return Object.assign(sensor, { inputs });
    }),
  );
}

test('a sensor stands for its door, which is listed once, and partitions and zones for themselves', () => {
  const { server } = createRecorder();
  listSensors(server, 1, [10, door, [11]], [11, lock, [12]], [12, reader, []], [20, door, []]);
  // These contain each other, and the last one has the lock of another device.
  listSensors(server, 2, [30, lock, [31]], [31, reader, [30]], [32, rex, []], [33, door, [11]]);
  listSensors(server, 3, [40, partition, [41]], [41, zone, []]);
  // Only sensor 20 is used more than once. From the latest use back, the order is 12, 41, 32, 31,
  // 30, 10, 40, 20.
  use(server, 'sensor', 20, 20, 20, 40, 10, 30, 31, 32, 41, 12);

  // What belongs to no door, as an exit request may, stands for itself.
  expect(idsOf(Lists.recentDoors())).toEqual([10, 32, 20]);
  expect(idsOf(Lists.frequentDoors())).toEqual([20, 10, 32]);
  expect(idsOf(Lists.recentIntrusions())).toEqual([41, 40]);
  expect(idsOf(Lists.recentSensors())).toEqual([12, 41, 32, 31, 30, 10, 40, 20]);
});

test('the presets of other cameras take no place', () => {
  const { server, camera } = createRecorder();
  const yard = camera(1);
  const presets = Array.from({ length: 11 }, (_, id) => new KZWEB2.PtzPreset(id, `Preset ${id}`));
  CameraActions.getPtzPresetsCompleted({ camera: yard, presets });
  CameraActions.getPtzPresetsCompleted({ camera: camera(2), presets });
  // The eleven later uses on camera 2 would fill a list of ten by themselves. The yard's presets
  // are found only because the filter by camera comes before the cut.
  use(server, 'ptzPreset', '1-3', '1-3', '1-4', ...presets.map(({ id }) => `2-${id}`));
  expect(idsOf(Lists.recentPresets(yard))).toEqual([4, 3]);
  expect(idsOf(Lists.frequentPresets(yard))).toEqual([3, 4]);
});

test('tours and views come with their web service, views of this device without one', () => {
  const { server } = createRecorder();
  const { service } = server;
  const folder = new KZWEB2.ViewFolder('0', '', '0');
  // A view has its service looked up through the recorder of its items, so it needs at least one
  // item with a recorder.
  const view = new KZWEB2.View('Gates', folder, [new KZWEB2.ViewSlotItem(1, server, KZWEB2.Camera)]);
  const tour = new KZWEB2.Tour('Round', folder, [], '', service);
  const own = { name: 'gates', size: 4, items: [] };
  ViewActions.fetchViewsSuccess(server, [view], [folder]);
  ViewActions.loadStorageData({ clientViews: [own] });
  TourActions.fetchToursSuccess(server, [tour], [folder]);
  use(server, 'clientView', 'gates');
  use(server, 'view', 'Gates');
  use(server, 'tour', 'Round');

  const views = [
    { item: view, service: getServiceKey(service) },
    { item: own, service: '' },
  ];
  expect(Lists.recentGroupedViews()).toEqual(views);
  // The two names differ only in case and count as equal, so the second sort path, the service
  // key, decides.
  expect(Lists.recentGroupedViews(alphabetical)).toEqual(views.toReversed());
  expect(Lists.recentGroupedTours()).toEqual([{ item: tour, service }]);
});

test('each live camera is listed once and under its own name, and a cloud copy for itself', () => {
  const [near, far] = [createRecorder('1'), createRecorder('2')];
  const camera = new KZWEB2.Camera(near.server, 1, 0, 'Camera 1');
  // This part of camera 1 must be listed as camera 1 itself, and so falls together with the third
  // slot.
  const view = Object.assign(new KZWEB2.Camera(near.server, 77, 0, 'A part'), { sourceCamera: camera });
  far.server.macAddress = '00-16-3E-20-00-11';
  const copied = ArchiveCamera.fromCamera(new KZWEB2.Camera(far.server, 1, 0, 'camera 1'), { id: 4 });
  const cameras = [new Camera(view), far.camera(1), near.camera(1), new Camera(copied), near.camera(0)];
  PanelActions.setLayout({ id: 'live', layout: getViewLayout({ name: '', layout: cameras.length }) });
  PanelActions.setCameras({ id: 'live', cameras: cameras.map((shown, slot) => ({ camera: shown, slot })) });

  const describe = ({ name, server, sourceType }: Camera) => `${sourceType} ${name}, ${server}`;
  // Five slots give four entries. The first of two equal cameras keeps its place, so camera 1 of
  // the first recorder leads.
  expect(Lists.liveCameras().map(describe)).toEqual([
    'nvr Camera 1, Recorder 1',
    'nvr Camera 1, Recorder 2',
    'cloud camera 1, Recorder 2',
    'nvr Camera 0, Recorder 1',
  ]);
  // Equal names are ordered by recorder, also in reverse. The two on Recorder 2 tie there as well
  // and stay in slot order.
  expect(Lists.liveCameras(reverseAlphabetical).map(describe)).toEqual([
    'nvr Camera 1, Recorder 2',
    'cloud camera 1, Recorder 2',
    'nvr Camera 1, Recorder 1',
    'nvr Camera 0, Recorder 1',
  ]);
});

test('what belongs with the live cameras is listed once, with the microphone in use', () => {
  const { server, audioDevice, camera } = createRecorder();
  const roof = new KZWEB2.AudioDevice(server, '2', 'Roof');
  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice, roof]);
  ServerActions.enableServer(server);
  listSensors(server, 1, [10, door, [12]], [12, reader, []], [40, zone, []]);
  const slots = [0, 1].map((slot) => ({ camera: camera(slot), slot }));
  HostDeviceActions.audioPlaybackSupported(true);
  PanelActions.setCameras({ id: 'live', cameras: slots });
  PanelActions.setAudioInput({ id: 'live', audioDevice });
  // No association is known yet, so this is just the microphone in use.
  expect(Lists.liveAudioDevices(slots)).toEqual([audioDevice]);

  const items = [
    new KZWEB2.AssociationItem(2, audioInput),
    new KZWEB2.AssociationItem(1, audioInput),
    new KZWEB2.AssociationItem(12, securityIntegrations),
    new KZWEB2.AssociationItem(40, securityIntegrations),
  ];
  // Both cameras get the same items, so each item is found twice and must be listed once.
  for (const id of [0, 1]) {
    const association = new KZWEB2.Association(server, new KZWEB2.Camera(server, id), '', items);
    AssociationActions.associationRetrieved(association);
  }
  // Associated devices come before the one in use. Intercom is both, and keeps its place from the
  // association, after Roof.
  expect(namesOf(Lists.liveAudioDevices(slots))).toEqual(['Roof', 'Intercom']);
  expect(namesOf(Lists.liveAudioDevices(slots, alphabetical))).toEqual(['Intercom', 'Roof']);
  // The association names reader 12, and the list gives door 10, which contains it.
  expect(idsOf(Lists.liveDoors(slots))).toEqual([10]);
  expect(idsOf(Lists.liveIntrusions(slots))).toEqual([40]);
});

test('the live profile is the active one, once a recorder has reported it', () => {
  const { server } = createRecorder();
  const day = new KZWEB2.EventMonitorProfile(server.service, 'Day');
  const night = new KZWEB2.EventMonitorProfile(server.service, 'Night');
  EventMonitoringActions.setActiveProfile(night);
  // Being set as active isn't enough while the recorder's profiles are unknown. Once they arrive,
  // the earlier choice holds without being set again.
  expect(Lists.liveEventMonitoringProfiles()).toEqual([]);
  EventMonitoringActions.fetchProfilesSuccess(server, [day, night]);
  expect(Lists.liveEventMonitoringProfiles()).toEqual([night]);
});
