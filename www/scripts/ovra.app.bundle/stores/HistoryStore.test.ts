/*
 * Tests which actions the history counts as uses, how it ranks them, how it finds the used things
 * again, and what it stores. Each test starts from an emptied application with the clock standing
 * at `START`. It usually lists recorders, cameras, views or tours through their actions, uses some
 * of them, and reads the history back as the objects that are listed at that moment, so that
 * listing comes before use. Tests of the stored document also load raw records and look at what is
 * left of them.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { startDemo } from '../../../../test/browser/demo';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import CameraActions from '../actions/CameraActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import HistoryActions from '../actions/HistoryActions';
import PanelActions from '../actions/PanelActions';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import TourActions from '../actions/TourActions';
import ViewActions from '../actions/ViewActions';
import { HistoryItemTypes } from '../libs/HistoryItemTypes';
import { Camera } from '../types/Camera';
import { getServerKey } from '../types/StoreUtils';
import { getClientViewData, getViewData } from './aggregators/View';
import EventMonitoringStore from './EventMonitoringStore';
import HistoryStore from './HistoryStore';
import PanelStore from './PanelStore';
import TourStore from './TourStore';
import ViewStore from './ViewStore';

const START = Date.UTC(2024, 0, 31, 12);
const DAY = 24 * 60 * 60 * 1000;

beforeEach(() => {
  // Only `Date` is faked, so that real timers still serve what a test awaits, while
  // `advanceTimersByTime` moves the clock. The returned function runs after each test.
  vi.useFakeTimers({ toFake: ['Date'], now: START });
  ApplicationActions.resetAllData();
  return () => vi.useRealTimers();
});

function createSite(url = 'http://site.test/') {
  const service = addService(url);
  return { service, ...listRecorder(service) };
}
type Site = ReturnType<typeof createSite>;

/** Puts cameras on the live page, one each second. */
function watch({ camera }: Site, ...ids: readonly number[]) {
  for (const id of ids) {
    // The clock moves before each use, so the first falls at START + 1000 and no two share a time;
    // the order by time would otherwise be a tie.
    vi.advanceTimersByTime(1000);
    PanelActions.setCamera({ id: 'live', camera: camera(id), slot: 0 });
  }
}

const idsOf = (cameras: readonly KZWEB2.Camera[]) => cameras.map(({ id }) => id);
const everything = () => HistoryStore.recentlyUsedItems(Object.values(HistoryItemTypes));

function listView({ server, service }: Site, id = 'live') {
  // A second view called Lobby stands in the folder without a name, so the name alone does not
  // tell which is meant. The view used is two folders down, and the nameless folder adds nothing
  // to its history name, which is North, Gates and Lobby.
  const folders = [new KZWEB2.ViewFolder(0, '', 0), new KZWEB2.ViewFolder(3, 'North', 0)];
  const gates = new KZWEB2.ViewFolder(4, 'Gates', 3);
  const view = new KZWEB2.View('Lobby', gates);
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Lobby', folders[0]), view], [...folders, gates]);
  const historyName = ViewStore.generateHistoryName(view);
  return { id, view, service, historyName, layout: new KZWEB2.Layout(), cameras: [] };
}

function listClientView(id = 'live') {
  const view = { name: 'Mine', size: 4, items: [] };
  ViewActions.loadStorageData({ clientViews: [view] });
  return getClientViewData(id, view);
}

function startTour({ server, service }: Site, id = 'live') {
  const nights = new KZWEB2.TourFolder('2', 'Nights', '0');
  const tour = new KZWEB2.Tour('Round', nights);
  TourActions.fetchToursSuccess(server, [tour], [new KZWEB2.TourFolder('0', '', '0'), nights]);
  TourActions.setTour({ id, tour, itemId: TourStore.generateHistoryName(tour), service });
  return tour;
}

describe('what counts as a use', () => {
  test.each<[string, (site: Site) => unknown]>([
    [
      'a camera, also that with the id 0',
      (site) => {
        watch(site, 0);
        return site.camera(0).source;
      },
    ],
    [
      'a camera among several',
      ({ camera }) => {
        // Slot 0 gets an empty camera, which has to add no use: the outcome is camera 2 with its
        // recorder and web service, and nothing more.
        PanelActions.setCameras({
          id: 'live',
          cameras: [
            { camera: new Camera(), slot: 0 },
            { camera: camera(2), slot: 1 },
          ],
        });
        return camera(2).source;
      },
    ],
    ...(['setAudioInput', 'setAudioOutput'] as const).map((action): [string, (site: Site) => unknown] => [
      `the device of ${action}`,
      ({ audioDevice }) => {
        PanelActions[action]({ id: 'live', audioDevice });
        return audioDevice;
      },
    ]),
    [
      'a sensor',
      ({ server }) => {
        const device = new KZWEB2.SecurityIntegrationsDevice(server, 5);
        const door = new KZWEB2.SecurityIntegrationsDeviceSensor(device, 7, 'Door');
        SecurityIntegrationsActions.fetchSensorsSuccess(device, [door]);
        SecurityIntegrationsActions.performSensorActionSuccess(door, 1);
        return door;
      },
    ],
    [
      'a soft trigger',
      ({ server }) => {
        const softTrigger = new KZWEB2.Trigger(server, '4', 'Gate');
        SoftTriggerActions.fetchSoftTriggersSuccess(server, [softTrigger]);
        SoftTriggerActions.setSoftTriggerState({ softTrigger, state: KZWEB2.triggerState.on });
        return softTrigger;
      },
    ],
  ])('%s counts with its recorder and its web service', (_what, use) => {
    const site = createSite();
    const used = use(site);
    expect(everything()).toEqual([used, site.server, site.service]);
  });

  test('a view and a tour are found again by their folders, and a view of this device by its name', () => {
    const site = createSite();
    const [data, own] = [listView(site), listClientView()];
    PanelActions.setView(data);
    vi.advanceTimersByTime(1);
    PanelActions.setClientView(own);
    vi.advanceTimersByTime(1);
    const tour = startTour(site);

    expect(data.historyName).toBe('North\nGates\nLobby');
    expect(everything()).toEqual([tour, own.view, data.view]);
    // Each was used once, so the order in which the types are asked for decides, not the time: the
    // view of this device is the later one and still comes second here.
    expect(HistoryStore.mostUsedItems(['view', 'clientView'])).toEqual([data.view, own.view]);
    expect(HistoryStore.mostUsedItems(['clientView', 'view'])).toEqual([own.view, data.view]);
  });

  test('a profile counts with its web service and the recorders at the ends of its links', () => {
    const { service, server } = createSite();
    const [target] = ['2', '3'].map((id) => listRecorder(service, id).server);
    const { VideoMotion } = KZWEB2.EventMonitorLinkSourceTypes;
    const { Video } = KZWEB2.EventMonitorLinkTargetTypes;
    const link = (from: string, to?: string) =>
      new KZWEB2.EventMonitorLink(
        service,
        null,
        '',
        new KZWEB2.EventMonitorLinkSource(from, 1, VideoMotion),
        to ? new KZWEB2.EventMonitorLinkTarget(to, 1, Video) : null,
      );
    const profile = new KZWEB2.EventMonitorProfile(service, 'Night');
    // The first link leads to two listed recorders, which both count. The second names one that is
    // not listed and has no target, and adds nothing; the recorder with the id '3' is listed but
    // at no end of a link, so it stays out.
    profile.events = [link('0x1', '0x2'), link('0x99')];
    EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
    EventMonitoringActions.setActiveProfile(profile);
    expect(everything()).toEqual([EventMonitoringStore.getProfile('Night'), server, target, service]);
  });

  test('a preset is found again although the ids hold dashes, for as long as it is listed', async () => {
    const { server } = createSite((await startDemo()).url);
    // Camera 'a' is listed beside 'a-1', and the preset id starts with a dash itself. Splitting a
    // remembered id at a dash could end up with camera 'a' or preset '2'.
    const sources = ['a', 'a-1'].map((id) => new KZWEB2.Camera(server, id, 0, id, true));
    const [camera, preset] = [new Camera(sources[1]), new KZWEB2.PtzPreset('-2', 'Gate')];
    ServerActions.fetchCamerasSuccess(server, sources);
    CameraActions.getPtzPresetsCompleted({ camera, presets: [preset] });
    CameraActions.recallPtzPreset({ camera, preset });
    expect(everything()).toEqual([{ camera, preset }]);

    CameraActions.getPtzPresetsCompleted({ camera, presets: [] });
    expect(everything()).toEqual([]);
  });

  test('other panel groups, the scroll view and empty panels count for nothing', () => {
    const site = createSite();
    const { camera, audioDevice } = site;
    const onChange = vi.fn();
    onTestFinished(HistoryStore.listen(onChange));

    PanelActions.setCamera({ id: 'search', camera: camera(1) });
    PanelActions.setCamera({ id: 'live', slot: 0 });
    CameraActions.recallPtzPreset({ camera: new Camera(), preset: new KZWEB2.PtzPreset(1) });
    startTour(site, 'videoPush');
    PanelActions.setClientView(listClientView('editView'));
    PanelActions.setView(listView(site, 'videoPush'));
    // From here on the live page has the scroll layout, and even a camera and an audio input there
    // count for nothing. It comes after the other steps, which must pass without it.
    PanelActions.setLayout({ id: 'live', layout: new KZWEB2.Layout('ScrollView Layout') });
    watch(site, 1);
    PanelActions.setAudioInput({ id: 'live', audioDevice });
    expect(onChange).not.toHaveBeenCalled();
  });
});

test('the lists go by time or by number of uses, and past what no longer exists', () => {
  const site = createSite();
  watch(site, 1, 1, 1, 2, 3, 3, 4, 5);
  expect(idsOf(HistoryStore.recentlyUsedItems('camera'))).toEqual([5, 4, 3, 2, 1]);
  // Camera 1 has three uses and camera 3 two. Cameras 5, 4 and 2 have one each, and there the
  // latest use goes first.
  expect(idsOf(HistoryStore.mostUsedItems('camera'))).toEqual([1, 3, 5, 4, 2]);
  expect(HistoryStore.recentlyUsedItems('camera', 0)).toEqual([]);

  // The new list lacks camera 4. The limit counts what is found, not what is remembered: 5, 3 and
  // 2 come back, where cutting to three first would leave only 5 and 3.
  ServerActions.fetchCamerasSuccess(
    site.server,
    [1, 2, 3, 5].map((id) => new KZWEB2.Camera(site.server, id)),
  );
  expect(idsOf(HistoryStore.recentlyUsedItems('camera', 3))).toEqual([5, 3, 2]);
});

test('a door is not taken for that of another panel, also when it was used before panels were remembered', () => {
  const { server } = createSite();
  // Door ids count only within a device: those of devices 5 and 6 both have the id 1, that of
  // device 7 has the id 2.
  const [front, back, lone] = [5, 6, 7].map((deviceId) => {
    const device = new KZWEB2.SecurityIntegrationsDevice(server, deviceId);
    const door = new KZWEB2.SecurityIntegrationsDeviceSensor(
      device,
      deviceId === 7 ? 2 : 1,
      `Door ${deviceId}`,
    );
    SecurityIntegrationsActions.fetchSensorsSuccess(device, [door]);
    return door;
  });
  if (!back || !front) throw new Error('Two doors of the same id were expected.');
  SecurityIntegrationsActions.performSensorActionSuccess(back, 1);
  const stored = JSON.parse(JSON.stringify(HistoryStore.toStorageData()));
  // These records name no device. The id 1 fits two doors, so the old record must not bring in the
  // one of device 5, which has not been used; the id 2 fits a single door, which is found.
  const older = [1, 2].map((itemId) => ({
    key: getServerKey(server),
    itemId,
    lastUse: START,
    useHistory: [START],
  }));
  HistoryActions.loadStorageData({ ...stored, sensor: [...stored.sensor, ...older] });
  expect(HistoryStore.recentlyUsedItems('sensor')).toEqual([back, lone]);
  SecurityIntegrationsActions.performSensorActionSuccess(front, 1);
  expect(new Set(HistoryStore.recentlyUsedItems('sensor'))).toEqual(new Set([front, back, lone]));
});

test('a view that an earlier version has remembered is that of its web service, where others have one of its name', () => {
  const [north, south] = ['http://north.test/', 'http://south.test/'].map((url) => {
    const { server, service } = createSite(url);
    const item = new KZWEB2.ViewSlotItem('1', server, KZWEB2.Camera);
    ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, [item])], []);
    return { server, service };
  });
  const used = { itemId: 'Entrance', lastUse: START, useHistory: [START] };
  HistoryActions.loadStorageData({ view: [{ ...used, key: south?.service.slug }] });
  const getRecorders = () =>
    HistoryStore.recentlyUsedItems('view').map(({ items }) => items[0]?.serverInstance);
  expect(getRecorders()).toEqual([south?.server]);
  HistoryActions.loadStorageData({ view: [{ ...used, key: '' }] });
  expect(getRecorders()).toEqual([north?.server]);
});

test('a view that two recorders share is at hand as long as either has it, and no other of that name', () => {
  const sites = ['1', '2', '3'].map((id) => listRecorder(addService(`http://site-${id}.test/`)));
  const [gate, yard, shop] = sites.map(({ server }) => server) as [
    KZWEB2.Server,
    KZWEB2.Server,
    KZWEB2.Server,
  ];
  const listEntrance = (server: KZWEB2.Server, ...slots: readonly number[]) => {
    const items = slots.map((slot) => new KZWEB2.ViewSlotItem(1, server, KZWEB2.Camera, slot));
    ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, items, 4)], []);
  };
  const getRecorders = () =>
    HistoryStore.recentlyUsedItems('view').map(({ items }) => items.map((item) => item.serverInstance));
  listEntrance(gate, 0);
  listEntrance(yard, 1);
  const [view] = ViewStore.getTree().items;
  if (view) PanelActions.setView(getViewData('live', view));
  // This view has the same name but also fills slots 0 and 1, which the other two recorders hold
  // already. It is listed after the shared view was used, and must not mix with it.
  listEntrance(shop, 0, 1, 2);
  expect(getRecorders()).toEqual([[gate, yard]]);
  expect(PanelStore.getCameras('live').map(({ camera }) => camera.serverKey)).toEqual(
    [gate, yard].map((server) => getServerKey(server)),
  );
  ServerActions.disconnectServer(gate);
  expect(getRecorders()).toEqual([[yard]]);
  // The third recorder still lists its Entrance, and yet nothing is found: the name alone does not
  // bring the view back.
  ServerActions.disconnectServer(yard);
  expect(getRecorders()).toEqual([]);
});

test('only the latest 25 uses count', () => {
  const site = createSite();
  // Camera 1 is used in the seconds 1 to 30, camera 2 in 31 to 55. With all uses counted, camera 1
  // would lead by 30 to 25; with 25 each, the later one leads. Camera 1 keeps the seconds 6 to 30,
  // so its oldest use is at START + 6000.
  watch(site, ...Array(30).fill(1), ...Array(25).fill(2));
  expect(idsOf(HistoryStore.mostUsedItems('camera'))).toEqual([2, 1]);
  expect(HistoryStore.getState().camera[1]?.useHistory[0]).toBe(START + 6000);
});

test('a recorder that is switched off is remembered, a web service that is deleted is not', () => {
  const [gone, kept] = [createSite(), createSite()];
  watch(gone, 1);
  startTour(gone);
  watch(kept, 2);

  ServerActions.disableServer(kept.server);
  ServiceActions.deleteService(gone.service);
  expect(HistoryStore.recentlyUsedItems('camera')).toEqual([]);
  expect(JSON.stringify(HistoryStore.toStorageData())).not.toContain(gone.service.slug);

  listRecorder(kept.service);
  expect(idsOf(HistoryStore.recentlyUsedItems('camera'))).toEqual([2]);
});

describe('the stored document', () => {
  // Builds a record from the ages of its uses, given from the oldest to the latest, as the last
  // one becomes `lastUse`. A negative age lies after `START`: -1000 is the first use made by
  // `watch`.
  const used = (itemId: number, ...ages: readonly number[]) => {
    const useHistory = ages.map((age) => START - age);
    return { key: 'web/1/', itemId, itemType: 'camera', lastUse: useHistory.at(-1), useHistory };
  };

  test('has its fixed form, and comes back from a backup after a reset', () => {
    const site = createSite();
    watch(site, 3);
    const backup = JSON.parse(JSON.stringify(HistoryStore.toExportData()));
    expect(Object.keys(backup).join(' ')).toBe(
      'lastPruneTime camera sensor audioDevice ptzPreset eventMonitorProfile view clientView tour softTrigger server service',
    );
    expect(backup).toMatchObject({
      lastPruneTime: '2024-01-31T12:00:01.000Z',
      camera: [{ ...used(3, -1000), key: getServerKey(site.server) }],
      server: [{ key: site.service.slug, itemId: getServerKey(site.server) }],
    });

    ApplicationActions.resetAllData();
    expect(HistoryStore.toStorageData()).not.toHaveProperty('lastPruneTime');
    expect(HistoryStore.toStorageData().camera).toEqual([]);
    ApplicationActions.applyRestoreData({ history: backup });
    expect(HistoryStore.toStorageData()).toEqual(backup);
  });

  // Ten days are the limit, and a use of exactly that age is lost. Camera 1 has uses of eleven
  // days, ten days and one millisecond less than ten, and keeps only the last; camera 2 has none
  // left, so its record goes too.
  const aging = [used(1, 11 * DAY, 10 * DAY, 10 * DAY - 1), used(2, 10 * DAY)];
  const pruned = { lastPruneTime: START, camera: [used(1, 10 * DAY - 1)] };

  // None of these times holds the pruning back: they are missing, unreadable, beyond what a `Date`
  // can hold, a full day old, or in the future.
  test.each([undefined, 'soon', 1e300, {}, new Date(START - DAY).toISOString(), START + 400 * DAY])(
    'loses what is ten days old when it was last pruned at %s',
    (lastPruneTime) => {
      HistoryActions.loadStorageData({ lastPruneTime, camera: aging });
      expect(HistoryStore.getState()).toMatchObject(pruned);
    },
  );

  test('is pruned by the first use that comes a day after the last time', () => {
    const use = () => HistoryActions.addItem({ key: '', itemId: 'Mine', itemType: 'clientView' });
    // At this moment the last pruning is one millisecond less than a day ago, so neither loading
    // nor the use prunes. At `START` the day is full, and the same use does.
    vi.setSystemTime(START - 1);
    HistoryActions.loadStorageData({ lastPruneTime: new Date(START - DAY).toISOString(), camera: aging });
    use();
    expect(HistoryStore.getState()).toMatchObject({ lastPruneTime: START - DAY, camera: aging });

    vi.setSystemTime(START);
    use();
    expect(HistoryStore.getState()).toMatchObject(pruned);
  });

  test('gives up only what is damaged in it', () => {
    // No entry in this list has both a usable id and a usable last use, so all five go.
    const damaged = [null, 5, {}, { ...used(2, 0), lastUse: 'now' }, { ...used(3, 0), itemId: {} }];
    // Here only details are wrong: the type becomes that of the list, and of the uses only the
    // number stays. The name 'constructor' is one that plain objects inherit, so a bare lookup of
    // the type would find something.
    const mendable = { ...used(1, 0), itemType: 'constructor', useHistory: [null, '1', START] };
    HistoryActions.loadStorageData({
      camera: [...damaged, mendable],
      tour: 'none',
      view: { length: 1 },
      server: null,
    });
    expect(HistoryStore.getState()).toMatchObject({ camera: [used(1, 0)], tour: [], view: [], server: [] });
  });
});
