import { afterEach, describe, expect, test } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { config } = KZWEB2;

type Report = (status: KZWEB2.ResponseStatus, ...results: never[]) => void;

/** The operations of an object that report to a callback, each with the arguments behind it. */
type CallsOf<Owner> = {
  [Name in keyof Owner as Owner[Name] extends (...all: infer All) => void
    ? All extends []
      ? never
      : All extends [callback?: Report, ...more: unknown[]]
        ? Name
        : never
    : never]: Owner[Name] extends (callback: never, ...more: infer More) => void ? More : never;
};

type Call = { name: string; send: (callback: Report) => void };

const callsOf = (owner: object, calls: Record<string, readonly unknown[]>): Call[] =>
  Object.entries(calls).map(([name, more]) => ({
    name: `${owner === KZWEB2 ? 'KZWEB2' : owner.constructor.name}.${name}`,
    send: (callback) => Reflect.apply(Reflect.get(owner, name), owner, [callback, ...more]),
  }));

/** Every call of the library. One that is new has to be added here before this compiles. */
function createCalls(service: KZWEB2.Service): Call[] {
  const gate = new KZWEB2.Server(service, 'North Gate', '1', true, '0x1f');
  gate.canAutoLogin = true;
  const camera = new KZWEB2.Camera(gate, 771);
  const digitalView = Object.assign(camera.cloneCamera(), {
    id: 9001,
    ptz: true,
    ptzType: 'digital',
    digitalPtzType: 'normal',
    digitalPtzTypes: ['normal'],
  });
  const now = new Date();
  const link = new KZWEB2.EventMonitorLink(service, null, '', new KZWEB2.EventMonitorLinkSource());
  const profile = new KZWEB2.EventMonitorProfile(service, 'Night', 0, '', false, false, [link]);
  const connection = new KZWEB2.UartSerialDeviceConnectionInfo('COM1');
  const [font, letters, markers] = [
    new KZWEB2.FontInfo(),
    new KZWEB2.SerialCaseSensitivity(),
    new KZWEB2.SerialProfileMarkers(),
  ];
  const bookmark = new KZWEB2.Bookmark('Van', '', now, now, [new KZWEB2.BookmarkItem(gate, 771, 0)]);
  const message = new KZWEB2.VideoPushMessage(new KZWEB2.VideoPushTarget('T1', 'Wall', [gate]), '', [0]);
  // Some of its operations move the web service to another address, or end the log-in that the others need.
  const { config: administration } = service.snapshot();
  Object.assign(administration, {
    authToken: 'A-1',
    restartPollingInterval: 0,
    restartPollingMaxRetries: 0,
    restartPollingConfirmationsRequired: 1,
  });
  const basicSettings = new KZWEB2.ServiceBasicConfiguration('', '', new KZWEB2.ServicePortsConfiguration());
  return [
    ...callsOf(administration, {
      getAuthorization: ['admin', 'secret'],
      getServers: [],
      addServer: [new KZWEB2.ServiceServerConfiguration()],
      updateServer: [new KZWEB2.ServiceServerConfiguration()],
      deleteServer: [new KZWEB2.ServiceServerConfiguration()],
      importWfx: ['[server]'],
      exportWfx: [],
      getRemoteServers: [],
      addRemoteServer: [new KZWEB2.ServiceRemoteServerConfiguration()],
      updateRemoteServer: [new KZWEB2.ServiceRemoteServerConfiguration()],
      deleteRemoteServer: [new KZWEB2.ServiceRemoteServerConfiguration()],
      getRemoteServersSettings: [],
      setRemoteServersSettings: [new KZWEB2.ServiceRemoteServerSettingsConfiguration()],
      getDiscoveredServers: [],
      getLoggingSettings: [],
      setLoggingSettings: [new KZWEB2.ServiceLogFileConfiguration()],
      getLog: [],
      getBasicSettings: [],
      setBasicSettings: [basicSettings],
      getUpdateSettings: [],
      setUpdateSettings: [new KZWEB2.ServiceUpdateConfiguration()],
      getExternalAuthSettings: [],
      setExternalAuthSettings: [new KZWEB2.ServiceExternalAuthConfiguration()],
      getAdminSettings: [],
      setAdminSettings: [new KZWEB2.ServiceAdminConfiguration('admin')],
      restart: [],
      restoreDefaults: [],
      checkForUpdates: [],
      getSSLConfigType: [],
      getExternalSSLConfig: [],
      getAcmeSSLConfig: [],
      configureExtSSL: ['key', 'certificate'],
      configureAcmeSSL: [],
      checkAcmeSSLStatus: ['C-1'],
      deleteSSLConfig: [],
      destroyAuthorization: [],
    } satisfies CallsOf<KZWEB2.ServiceConfig>),
    ...callsOf(administration.status, {
      checkConnectivity: [],
      getConfigStatus: [],
      getServerStatus: [],
    } satisfies CallsOf<KZWEB2.ServiceStatus>),
    ...callsOf(new KZWEB2.ServiceUpdate(administration.service, '24.10.0.0'), {
      downloadUpdate: ['A-1'],
      downloadUpdateStatus: ['A-1'],
      applyUpdate: ['A-1'],
    } satisfies CallsOf<KZWEB2.ServiceUpdate>),
    ...callsOf(service, {
      getResourceKey: [],
      friendlyName: [],
      getAddresses: [],
      getCapabilites: [],
      version: [],
      getConfigUpdateStatus: [[gate]],
      getHealth: [],
      audioInputFormatTypes: [],
      videoExportFormatTypes: [],
      getServers: [],
      getServersStatus: [[gate]],
      getViews: [gate],
      getMaps: [gate],
      getGroups: [gate],
      getTours: [gate],
      getEventMonitorProfiles: [gate],
      createEventMonitorProfile: [profile],
      getCases: [[gate]],
      createCase: [new KZWEB2.Case([gate], '', 'Break-in')],
      getBookmarks: [[gate]],
      createBookmark: [bookmark],
    } satisfies CallsOf<KZWEB2.Service>),
    ...callsOf(profile, {
      checkEventLinks: [],
      update: [],
      addLink: [link],
      removeLink: [link],
      deleteProfile: [],
      pushNotificationSubscribe: ['P1', link],
      pushNotificationUnsubscribe: ['P1', link],
    } satisfies CallsOf<KZWEB2.EventMonitorProfile>),
    ...callsOf(link, { applyUpdate: [] } satisfies CallsOf<KZWEB2.EventMonitorLink>),
    ...callsOf(new KZWEB2.AnalyticRule(gate, 4, 771), {
      pushNotificationSubscribe: ['P1'],
      pushNotificationUnsubscribe: ['P1'],
    } satisfies CallsOf<KZWEB2.AnalyticRule>),
    ...callsOf(service.pushNotification, {
      getPublicKey: [],
      registerClient: [KZWEB2.PushNotificationClientType.FCM, 'device'],
      updateClientToken: ['P1', 'device'],
      unregisterClient: ['P1'],
    } satisfies CallsOf<KZWEB2.PushNotification>),
    ...callsOf(new KZWEB2.VideoPush('D1'), {
      getTargets: [[gate]],
      updateClient: [[gate], 'Wall', [], 4],
      sendMessage: [message],
      checkMessages: [[gate]],
    } satisfies CallsOf<KZWEB2.VideoPush>),
    ...callsOf(message, { getStatus: [] } satisfies CallsOf<KZWEB2.VideoPushMessage>),
    ...callsOf(bookmark, {
      update: [],
      deleteBookmark: [],
      addItem: [new KZWEB2.BookmarkItem(gate, 772, 0)],
      deleteItem: bookmark.items,
    } satisfies Record<keyof CallsOf<KZWEB2.Bookmark>, readonly unknown[]>),
    ...callsOf(new KZWEB2.Case([gate], 'c1'), {
      update: [],
      deleteCase: [],
      getBookmarks: [],
    } satisfies CallsOf<KZWEB2.Case>),
    ...callsOf(service.auth, {
      getType: [],
      authenticate: ['operator', 'secret'],
      logout: [],
    } satisfies CallsOf<KZWEB2.ServiceAuth>),
    ...callsOf(gate, {
      login: ['operator', 'secret'],
      loginToken: ['operator', 'LT-1'],
      loginStoredCredentials: [],
      logout: [],
      endSession: [],
      notifyUse: [],
      checkSession: [],
      getCameras: [],
      getAudioDevices: [],
      videoExport: [[camera], 'mp4', now, now],
      getSystemUsageInfo: [],
      getSystemPluginInfo: [],
      getSystemInformation: [],
      getUserGroups: [],
      getUsers: [],
      addUser: [new KZWEB2.UserGroup('Operators'), new KZWEB2.User(gate, 'kim'), 'secret'],
      getStatus: [[camera]],
      getServerStatus: [],
      getSecurityIntegrationsDevices: [],
      getSerialInfo: [],
      getSerialDevices: [],
      getSerialProfiles: [],
      getEvents: [],
      getAnalyticRules: [],
    } satisfies CallsOf<KZWEB2.Server>),
    ...callsOf(gate.configuration, {
      getArchiveTargets: [],
      getDevicesConfiguration: [],
      getDeviceTypes: [],
      addDevice: [new KZWEB2.DeviceConfig(), 'secret'],
    } satisfies CallsOf<KZWEB2.ServerConfig>),
    ...callsOf(Object.assign(new KZWEB2.DeviceConfig(5), { server: gate }), {
      updateDevice: ['secret'],
      deleteDevice: [],
    } satisfies CallsOf<KZWEB2.DeviceConfig>),
    ...callsOf(new KZWEB2.User(gate, 'kim'), {
      update: [new KZWEB2.UserGroup('Operators'), 'secret'],
      deleteUser: [],
    } satisfies CallsOf<KZWEB2.User>),
    ...callsOf(new KZWEB2.SystemConfig(gate), {
      setSystemName: ['North Gate'],
      enableSystemUtf8: [],
    } satisfies CallsOf<KZWEB2.SystemConfig>),
    ...callsOf(digitalView, {
      getThumbnailSearch: [now, now, 60],
      setName: ['Gate'],
      overrideRVW: ['secret'],
      getAssociations: [],
      getPtzPresets: [],
      ptzCanMove: ['up'],
      createDigitalPtzCamera: ['normal'],
      getDigitalPtzRectangle: [],
      setDigitalPtzRectangle: [0, 0, 320, 180],
      deleteDigitalPtzCamera: [],
    } satisfies CallsOf<KZWEB2.Camera>),
    ...callsOf(camera.config, {
      getOsdInfo: [],
      setOsdInfo: [new KZWEB2.CameraOsdInfo()],
      getAverageFrameSize: [],
    } satisfies CallsOf<KZWEB2.CameraConfig>),
    ...callsOf(new KZWEB2.ThumbnailSearch('T9', camera), {
      notifyUse: [],
      logout: [],
    } satisfies CallsOf<KZWEB2.ThumbnailSearch>),
    ...callsOf(new KZWEB2.Search('0x9', [camera]), {
      setSpeed: [100],
      playing: [],
      step: ['+1'],
      getTime: [],
      getStatus: [],
      logout: [],
    } satisfies CallsOf<KZWEB2.Search>),
    ...callsOf(new KZWEB2.Metadata([new KZWEB2.MetadataInformation(camera)], [], now, now, '0x9'), {
      notifyUse: [],
      logout: [],
    } satisfies CallsOf<KZWEB2.Metadata>),
    ...callsOf(new KZWEB2.AudioDevice(gate, 3, 'Intercom', true, true, true), {
      sendAudio: [new Int16Array(8)],
    } satisfies CallsOf<KZWEB2.AudioDevice>),
    ...callsOf(new KZWEB2.SerialDevice(gate, 1, 'Till', connection, new KZWEB2.SerialDeviceLineInfo()), {
      getData: [],
      getStoredData: ['0x9'],
    } satisfies CallsOf<KZWEB2.SerialDevice>),
    ...callsOf(new KZWEB2.SerialProfile(gate, 1, 'Till', font, letters, markers), {
      getKeywords: [],
      getLineMasks: [],
      getReplacements: [],
      getRules: [],
    } satisfies CallsOf<KZWEB2.SerialProfile>),
    ...callsOf(service.websocket, { getConfig: [] }),
    ...callsOf(new KZWEB2.LegacyWebSocketHandler(service), { getConfig: [] }),
    ...callsOf(new KZWEB2.VideoExport(gate, 'e1'), {
      getStatus: [],
      endExport: [],
    } satisfies CallsOf<KZWEB2.VideoExport>),
    ...callsOf(new KZWEB2.View('Door', null, [new KZWEB2.ViewCameraInfo(771, gate, 'normal')]), {
      applyDigitalPtzSettingsForSlot: [0, digitalView],
    } satisfies CallsOf<KZWEB2.View>),
    ...callsOf(KZWEB2, {
      getTriggers: [gate],
      getViews: [gate],
      getSearch: [[camera], now, now],
      getMetadata: [[camera], now, now],
      metadata: [[camera], now, now],
    } satisfies Partial<CallsOf<typeof KZWEB2>>),
  ];
}

const members = `
  addresses archiveTargets association audio audioInfo auth bookmark bookmarks camera Cameras capabilities case cases
  connectivity data devices deviceTypes event events filenames Folders folders formats formatTypes group groups info
  ini internalIp ip isValid key keywords list log map maps masks name plugins Presets processes profile profiles
  pushNotifications remoteServers replacements rules serial servers sessionId ssl sslConfig status statuses stored
  systemName targets token tours trigger triggeredEvents Triggers type uart update_info users version videoInfo Views`;

/** What the calls read, each of a type that it never has. */
const misfits = Object.fromEntries(members.match(/\w+/g)?.map((member) => [member, 5]) ?? []);

/** What may come back. Nobody reads the answer to a log-out, so any will do. */
const replies: { reply: string; answer: Answer; outcome?: unknown; logout?: string }[] = [
  { reply: 'a page', answer: { body: '<html><body>Log in</body></html>' }, logout: 'success' },
  { reply: 'nothing', answer: { body: '' }, logout: 'success' },
  { reply: 'JSON that is cut off', answer: { body: '{"success":true,"list":[{"id":1' }, logout: 'success' },
  { reply: 'null', answer: { body: null }, logout: 'success' },
  { reply: 'a list', answer: { body: [{ id: 1 }] }, logout: 'success' },
  { reply: 'a refusal', answer: { body: { success: false, errorText: 'Ended' } }, logout: 'success' },
  { reply: 'a refusal without a text', answer: { body: { success: false } }, logout: 'success' },
  { reply: 'misfits', answer: { body: { success: true, ...misfits } }, outcome: expect.any(String) },
  { reply: 'status 403', answer: { status: 403, body: { success: false, errorText: 'Ended' } } },
  { reply: 'status 500', answer: { status: 500, body: '<html>Error</html>' } },
  { reply: 'a dropped connection', answer: { fault: 'drop' } },
  { reply: 'silence', answer: { fault: 'silence' } },
];

/** The version is known there, and not asked for again. The others go as forms, whose reply is lost. */
const alwaysSuccessfulOnScriptRoad = [
  'Service.version',
  'ServiceConfig.restart',
  'Camera.setName',
  'Camera.overrideRVW',
  'Camera.deleteDigitalPtzCamera',
  'CameraConfig.setOsdInfo',
  'ServerConfig.addDevice',
  'SystemConfig.setSystemName',
  'SystemConfig.enableSystemUtf8',
];

const { requestTimeout, jsonpRequestTimeout } = config;
afterEach(() => Object.assign(config, { requestTimeout, jsonpRequestTimeout }));

async function startService(road: 'ordinary' | 'script') {
  const demo = await startDemo({ version: road === 'script' ? '7.5.0.0' : '24.09.1.0' });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = road === 'ordinary';
  if (road === 'script') await answerOf((callback) => service.version(callback));
  return { demo, service };
}

describe.each(['ordinary', 'script'] as const)('by %s requests', (road) => {
  test.each(replies)('$reply answers every call, once', async (given) => {
    const { answer, outcome = 'failure', logout = outcome } = given;
    const { demo, service } = await startService(road);
    if (answer.fault === 'silence') Object.assign(config, { requestTimeout: 100, jsonpRequestTimeout: 100 });
    await demo.answer('*', answer);

    const calls = createCalls(service).map((call) => ({ ...call, answers: [] as string[] }));
    for (const { send, answers } of calls) {
      send(({ success }) => answers.push(success ? 'success' : 'failure'));
    }
    const unanswered = () => calls.filter(({ answers }) => answers.length === 0);
    await expect.poll(unanswered).toEqual([]);
    await demo.requests(); // a second answer would be there by now

    const exceptions = {
      'Server.logout': [logout],
      'Server.endSession': [logout],
      'ThumbnailSearch.logout': [logout],
      'Search.logout': [logout],
      'Metadata.logout': [logout],
      ...(road === 'script' &&
        Object.fromEntries(alwaysSuccessfulOnScriptRoad.map((name) => [name, ['success']]))),
    };
    expect(Object.fromEntries(calls.map(({ name, answers }) => [name, answers]))).toEqual({
      ...Object.fromEntries(calls.map(({ name }) => [name, [outcome]])),
      ...exceptions,
    });
  });
});
