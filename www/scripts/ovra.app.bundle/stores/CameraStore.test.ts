/*
 * Tests the camera store from outside: actions bring in cameras, archive targets, statuses and
 * stored documents, and the assertions read the lists, single cameras and the document to be
 * saved. Much of it is about cloud copies, which are derived from cameras and targets but have to
 * survive while a recorder can't list its cameras. Other tests check by identity that nothing is
 * rebuilt or announced without a change. All data is reset before each test because the store is
 * shared.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ArchiveActions from '../actions/ArchiveActions';
import CameraActions from '../actions/CameraActions';
import { believe } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { ListSortTypes } from '../libs/SortUtils';
import { type ArchiveTarget, ArchiveTargetType } from '../types/ArchiveTarget';
import { Camera } from '../types/Camera';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { getCameraKey, getServerKey } from '../types/StoreUtils';
import CameraStore from './CameraStore';
import type { CameraFilter } from './camera/cameraRecords';

type Stream = { id: string; parent?: string; disabled?: boolean };

/** A recorder that is listed with these streams. Each is named after its id. */
function listStreams(streams: readonly Stream[], name = 'Gate', service = addService('http://gate.example')) {
  const server = new KZWEB2.Server(service, name, name, false);
  // The ids of the cloud copies are made from this address. It is the same for all recorders made
  // here, so only their keys tell copies on different recorders apart.
  server.macAddress = '00-16-3E-20-00-11';
  // A stream without a parent is its own parent, which makes it a main one.
  const cameras = streams.map(({ id, parent = id, disabled }) =>
    Object.assign(new KZWEB2.Camera(server, id, 0, id), { parentId: parent, disabled: disabled === true }),
  );
  ServerActions.fetchCamerasSuccess(server, cameras);
  return { server, cameras };
}

const target = (id: number, type: ArchiveTarget['type'] = ArchiveTargetType.cloud): ArchiveTarget => ({
  id,
  serverKey: '',
  type,
  enabled: true,
  config: { search: { enabled: true, address: '', username: '', password: '' } },
});

/** Cloud copies are marked by a "~", children stand in brackets. */
function describe(cameras: readonly Camera[]): string {
  // The text shows order and nesting at once: "door(wide door~)" is a camera with a further stream
  // and a cloud copy as its children.
  const texts = cameras.map(({ name, source, children }) => {
    const mark = source instanceof KZWEB2.Camera ? '' : '~';
    return `${name}${mark}${children.length ? `(${describe(children)})` : ''}`;
  });
  return texts.join(' ');
}

beforeEach(() => ApplicationActions.resetAllData());

/**
 * The main stream is disabled while its two further streams are not, so a filter has to find
 * another one to head the group.
 */
const door: Stream[] = [
  { id: 'door', disabled: true },
  { id: 'wide', parent: 'door' },
  { id: 'yard' },
  { id: 'tall', parent: 'door' },
];
const allOff = door.map((stream) => ({ ...stream, disabled: true }));

// The flags name what is left out. With disabled ones left out, "wide" takes the place of "door"
// and heads "tall", yet the copy of "door" stays. With every stream off, only copies of the main
// streams are listed, and leaving out copies as well empties the list.
test.each<{ streams: Stream[]; filter?: CameraFilter; listed: string }>([
  { streams: door, listed: 'door(wide tall door~ wide~ tall~) yard(yard~)' },
  { streams: door, filter: { archive: true }, listed: 'door(wide tall) yard' },
  { streams: door, filter: { disabled: true }, listed: 'wide(tall door~ wide~ tall~) yard(yard~)' },
  { streams: allOff, filter: { disabled: true }, listed: 'door~ yard~' },
  { streams: allOff, filter: { disabled: true, archive: true }, listed: '' },
  { streams: [], listed: '' },
])('with the filter $filter, the list is "$listed"', ({ streams, filter, listed }) => {
  const { server } = listStreams(streams);
  // Two targets but one "~" for each stream: the smb target gets no copies.
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1), target(2, ArchiveTargetType.smb)]);
  expect(describe(CameraStore.getCameras(ListSortTypes.normal, filter))).toBe(listed);
});

test('a further stream stands for a main one that the user may not see, also where that is named', () => {
  const { server } = listStreams([
    { id: 'yard' },
    { id: 'small', parent: 'gate' },
    { id: 'tiny', parent: 'gate' },
  ]);
  // The view names "gate", which the recorder never listed. Both the key and the view must lead to
  // "small", the first stream with that parent.
  const { type, slotIndex } = { type: KZWEB2.Camera, slotIndex: 0 };
  const view = Object.assign(new KZWEB2.View(), {
    items: [{ type, serverInstance: server, id: 'gate', slotIndex }],
  });
  expect(describe(CameraStore.getCameras())).toBe('yard small(tiny)');
  expect(CameraStore.getCameraByKey(`${getServerKey(server)}|gate`)?.name).toBe('small');
  expect(CameraStore.getCamerasForView(view).map(({ camera }) => camera.name)).toEqual(['small']);
});

test('sorting counts no case, keeps the order of equals, and reaches the children', () => {
  listStreams([{ id: 'b' }, { id: 'Z', parent: 'b' }, { id: 'a', parent: 'b' }, { id: 'A' }], 'West');
  listStreams([{ id: 'a' }], 'east');
  const sorted = (type: 'alphabetical' | 'reverseAlphabetical') =>
    CameraStore.getCameras(ListSortTypes[type]).map((camera) => `${camera.server} ${describe([camera])}`);
  // "a" and "A" count as the same name, so the name of the recorder decides: "east" comes before
  // "West" although it was listed later. The reverse order turns this around too.
  expect(sorted('alphabetical')).toEqual(['east a', 'West A', 'West b(a Z)']);
  expect(sorted('reverseAlphabetical')).toEqual(['West b(Z a)', 'West A', 'east a']);
});

test('list and document stay the very same ones until a camera changes, and the list then has the new name', () => {
  const { server, cameras } = listStreams([{ id: 'door' }, { id: 'yard' }]);
  const [camera] = cameras;
  const [list, document] = [CameraStore.getCameras(), CameraStore.toStorageData()];
  // Neither a status nor an empty list of targets changes a camera, so both must leave the
  // remembered results in place.
  const status = new KZWEB2.Status(server, [new KZWEB2.StatusCameraItem(camera, true)]);
  ServerActions.fetchStatusSuccess(server, status);
  ArchiveActions.fetchArchiveTargetsSuccess(server, []);
  // Identity is compared, not content: an equal but new list would fail here.
  expect(CameraStore.getCameras()).toBe(list);
  expect(CameraStore.toStorageData()).toBe(document);

  CameraActions.setCameraNameSuccess({ camera: new Camera(camera), name: 'Front Door' });
  expect(describe(CameraStore.getCameras())).toBe('Front Door yard');
});

test('a start that finds all cameras as they were has nothing to write', () => {
  const { server, cameras } = listStreams([{ id: 'door' }, { id: 'yard' }]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  // The trip through JSON yields new objects throughout. If the later lists then leave the
  // document as it is, the store must have compared content and not references.
  CameraActions.loadStorageData(JSON.parse(JSON.stringify(CameraStore.toStorageData())));
  const loaded = CameraStore.toStorageData();
  ServerActions.fetchCamerasSuccess(server, cameras);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  expect(CameraStore.toStorageData()).toBe(loaded);
});

test('a status is the very same record until motion or loss changes, and one that tells nothing new wakes nobody', () => {
  const { server, cameras } = listStreams([{ id: 'door' }, { id: 'yard' }]);
  const report = (...motions: boolean[]) => {
    // Fewer motions than cameras make a status that doesn't mention the last ones.
    const items = motions.map((motion, index) => new KZWEB2.StatusCameraItem(cameras[index], motion));
    ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, items));
    return cameras.map((camera) => CameraStore.getStatus(new Camera(camera)));
  };
  const [door, yard] = report(false, false);
  const onChange = vi.fn();
  // Listening returns the function that ends it, which runs even if an assertion fails.
  onTestFinished(CameraStore.listen(onChange));
  expect(report(false, false)).toEqual([door, yard]);
  expect(onChange).not.toHaveBeenCalled();

  const [movingDoor, sameYard] = report(true, false);
  expect(movingDoor?.motion).toBe(true);
  // The door has changed but the yard has not, so the yard must keep its very record.
  expect(sameYard).toBe(yard);
  // The yard is absent from this status, so its record is gone and not merely kept from before.
  expect(report(true)).toEqual([movingDoor, undefined]);
});

/** The copies that the document holds, as the ids of their cameras and of their targets. */
const storedCopies = () =>
  CameraStore.toStorageData().archiveCameras.map(({ id, targetId }) => `${id} ${targetId}`);

test('a camera has a copy on each cloud target, known by the hardware address of the recorder', () => {
  const { server } = listStreams([{ id: '5' }]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1), target(2, ArchiveTargetType.cloud_drive_2)]);
  // The address loses its dashes and capitals and is joined to the camera id: 00-16-3E-20-00-11
  // and 5 give 00163e200011_5. Both types of target count as cloud.
  expect(storedCopies()).toEqual(['00163e200011_5 1', '00163e200011_5 2']);
  // Without a hardware address no id can be formed, so the next list of targets leaves no copies.
  server.macAddress = undefined;
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  expect(storedCopies()).toEqual([]);
});

test('copies outlive a run in which the recorder fails to list its cameras, until the list comes', () => {
  const { server, cameras } = listStreams([{ id: '5' }, { id: '6' }]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1), target(2)]);
  const document = JSON.parse(JSON.stringify(CameraStore.toStorageData()));
  ApplicationActions.resetAllData();
  CameraActions.loadStorageData(document);
  // Only the document is known now, so the copies of both cameras on both targets stand in the
  // list by themselves.
  expect(describe(CameraStore.getCameras())).toBe('5~ 6~ 5~ 6~');
  expect(CameraStore.getCameras()[0]).toMatchObject({ server: 'Gate', serverKey: getServerKey(server) });

  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(2), target(3)]);
  // Copies on target 1 go with it, but target 3 gets none yet, because no cameras are listed from
  // which to make them.
  expect(storedCopies()).toEqual(['00163e200011_5 2', '00163e200011_6 2']);
  ServerActions.fetchCamerasSuccess(server, cameras.slice(1));
  // The list has only camera 6, so the copy of 5 goes and 6 gets its missing copy on target 3.
  expect(storedCopies()).toEqual(['00163e200011_6 2', '00163e200011_6 3']);

  ServerActions.performLogout(server, ServerLoginTypes.none);
  // Logging out takes the camera away but leaves its two copies.
  expect(describe(CameraStore.getCameras())).toBe('6~ 6~');
});

test.each([
  { of: 'recorders', empty: believe(ServiceActions.fetchServers, ServiceActions.fetchServersSuccess) },
  { of: 'cameras', empty: believe(ServerActions.fetchCameras, ServerActions.fetchCamerasSuccess) },
])('copies outlive an empty list of $of until it is believed', ({ of, empty }) => {
  stopClock();
  const { server } = listStreams([{ id: '5' }]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  // After this the copy is all that is left of the camera, so an empty list could wrongly remove
  // it.
  ServerActions.performLogout(server, ServerLoginTypes.none);
  const left = [1, 2, 3].map(() => {
    vi.advanceTimersByTime(5000);
    // The two functions take different owners, which the compiler can't match to each row; the
    // check on the row's name picks the right one.
    empty((of === 'cameras' ? server : server.service) as never, []);
    ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
    return storedCopies().length;
  });
  // The copy survives the empty answers after 5 and 10 seconds and is gone with the one after 15.
  expect(left).toEqual([1, 1, 0]);
});

test('a list of recorders makes the lists of cameras anew only where one has got another name', () => {
  const service = addService('http://gate.example');
  const { server, cameras } = listStreams([{ id: 'door' }], 'Gate', service);
  // Listed once before listening starts, so that the next list brings nothing new.
  ServiceActions.fetchServersSuccess(service, [server]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  const list = CameraStore.getCameras();
  const onChange = vi.fn();
  onTestFinished(CameraStore.listen(onChange));

  ServiceActions.fetchServersSuccess(service, [server]);
  expect(CameraStore.getCameras()).toBe(list);
  expect(onChange).not.toHaveBeenCalled();

  // The recorder is changed in place, so the store can notice the new name only by comparing it
  // with one that it has noted earlier.
  server.name = 'South Gate';
  ServiceActions.fetchServersSuccess(service, [server]);
  const [camera] = CameraStore.getCameras();
  // The copy among the children must get the new name as well as the camera itself.
  expect([camera, ...(camera?.children ?? [])].map((each) => each?.server)).toEqual([
    'South Gate',
    'South Gate',
  ]);
  expect(CameraStore.getSourceCameras(server)).toEqual(cameras);
});

test('a camera is found by its key with its copy, and its copy by either key', () => {
  const { server, cameras } = listStreams([{ id: '5' }]);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
  const [key = ''] = cameras.map(getCameraKey);
  const find = (wanted: string) =>
    describe([CameraStore.getCameraByKey(wanted)].flatMap((found) => found ?? []));
  // The last key has a digit too many and must find nothing: a matching beginning isn't enough.
  expect([key, `${key}-archive`, `${key}0`].map(find)).toEqual(['5(5~)', '5~', '']);
  ServerActions.disableServer(server);
  // With the recorder disabled, the camera's own key leads to the copy instead.
  expect([key, `${key}-archive`].map(find)).toEqual(['5~', '5~']);
});

/**
 * Each font value differs from those in the plain font below, so one replaced by its default on
 * loading would show up.
 */
const text = {
  position: 'top-left',
  content: ['name', 'time'],
  font: { name: 'Sans', size: 12, color: 255, style: 'italic', weight: 'bold', family: 'roman' },
  lastUpdated: '2026-03-05T07:08:09.010Z',
};
const plain = {
  name: 'Arial',
  size: 10,
  color: 0xffff00,
  style: 'normal',
  weight: 'normal',
  family: 'default',
};

test('the document comes back as it was written, but for what is damaged', () => {
  const copy = {
    id: '001_5',
    name: 'Door',
    key: 'k3/1/|5',
    targetId: 1,
    server: 'Gate',
    serverKey: 'k3/1/',
    service: 'Site',
    display: { gmtOffset: 5.5 },
    frameRate: 15,
  };
  const whole = {
    cameras: [
      { cameraKey: 'k3/1/|5', ptz: { speed: 30 } },
      { cameraKey: 'k3/1/|6', ptz: { speed: 1 }, digitalPtz: { speed: 100 } },
    ],
    archiveCameras: [copy],
    osd: [{ ...text, key: 'k3/1/|5' }],
  };
  CameraActions.loadStorageData(whole);
  expect(CameraStore.toStorageData()).toEqual(whole);
  // An export leaves out the cloud copies.
  expect(CameraStore.toExportData()).toEqual({ cameras: whole.cameras, osd: whole.osd });

  // Only the key is usable here, so the entry is kept and its other values are replaced.
  const odd = {
    key: 'k3/1/|6',
    position: 'middle',
    content: 'name',
    font: { color: 7 },
    lastUpdated: 'soon',
  };
  // Entries that aren't objects or have no key are dropped, as is a copy whose server key is a
  // number, without harm to the entries beside them.
  CameraActions.loadStorageData({
    cameras: [null, 5, { ptz: { speed: 3 } }, ...whole.cameras],
    archiveCameras: [{ ...copy, serverKey: 5 }, copy, 'copy'],
    osd: [{ position: 'none' }, ...whole.osd, odd],
  });
  // The font is replaced as a whole, even its valid color 7, and the unreadable date is left out.
  const mended = { key: 'k3/1/|6', position: 'none', content: [], font: plain };
  expect(CameraStore.toStorageData()).toEqual({ ...whole, osd: [...whole.osd, mended] });
  // Loading replaces what was there and doesn't add to it, so an empty document clears all three
  // lists.
  CameraActions.loadStorageData({});
  expect(CameraStore.toStorageData()).toEqual({ cameras: [], archiveCameras: [], osd: [] });
});

test('a deleted web service leaves nothing behind, and the others keep what is theirs', () => {
  // Both sites have the same hardware address and camera id, so clearing up by the id of a copy
  // would hit the wrong one too.
  const sites = ['North', 'South'].map((name) => listStreams([{ id: '5' }], name));
  for (const { server, cameras } of sites) {
    ArchiveActions.fetchArchiveTargetsSuccess(server, [target(1)]);
    for (const camera of cameras) CameraActions.setDigitalPtzSpeed({ camera, speed: 30 });
  }
  const [north, south] = sites.map(({ server }) => server);
  if (!north || !south) throw new Error('There are two sites.');
  ServiceActions.deleteService(north.service);
  const key = `${getServerKey(south)}|5`;
  // Arrays must match in length here, so one entry in each list also proves that nothing of the
  // deleted service is left.
  expect(CameraStore.toStorageData()).toMatchObject({
    cameras: [{ cameraKey: key, digitalPtz: { speed: 30 } }],
    archiveCameras: [{ key }],
    osd: [{ key }],
  });
});
