/*
 * Pairs operations of the client library with sample arguments, so that a test can go through them
 * by name. createCalls builds the objects around one service and one set of ids, and callsOf turns
 * each list of arguments into calls that go out when their send is run. The type CallsOf lets the
 * compiler compare those lists with the methods of the library. The calls share objects such as
 * gate, camera and profile, and their order matters, since some make what later ones list, change
 * or delete.
 */
import * as KZWEB2 from '../../www/scripts/api-v2';
import type { ItemId } from '../../www/scripts/api-v2/ItemId';

/**
 * The results are never[] because parameters are compared the other way round: a callback that
 * expects some particular result still fits this type, whereas with unknown[] it would not.
 */
type Report = (status: KZWEB2.ResponseStatus, ...results: never[]) => void;

/** The operations of an object that report to a callback, each with the arguments behind it. */
type CallsOf<Owner> = {
  /**
   * Keeps a name if its value is a function whose first parameter is such a callback, and maps it
   * to the parameters behind that. A method setName(callback, name: string) becomes setName:
   * [name: string]. Methods without parameters are dropped first, because an empty list would also
   * match the optional callback.
   */
  [Name in keyof Owner as Owner[Name] extends (...all: infer All) => void
    ? All extends []
      ? never
      : All extends [callback?: Report, ...more: unknown[]]
        ? Name
        : never
    : never]: Owner[Name] extends (callback: never, ...more: infer More) => void ? More : never;
};

/**
 * Named because two lists share these calls: the plain camera takes five of them, and the digital
 * view has to cover all the rest. A new operation of Camera is therefore reported at the list of
 * the digital view. Partial, at the first list, checks the arguments of what is there without
 * asking for what is absent.
 */
type CameraCalls = CallsOf<KZWEB2.Camera>;

/**
 * The name joins class and method, such as "Server.login". Sending a call twice hands over the
 * same argument objects again, with whatever the first time has changed in them.
 */
export type Call = { name: string; send: (callback: Report) => void };

/** By which ids the calls name what they are about. The depot knows those that don't change with each start. */
export const usualIds = {
  recorder: '2',
  session: '0x1f',
  camera: 1537 as ItemId,
  digitalView: 9001 as ItemId,
  trigger: '3' as ItemId,
  map: '0x2a_1' as ItemId,
  search: '0x9',
  metadata: '0x9',
  thumbnails: 'T9',
  videoExport: 'e1',
  profile: 'Night Watch',
  link: '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4',
  bookmark: 'd5b7e610-3f94-4c2b-a1d8-6e0f7a95b231',
  eventCase: 'a3f0c2d8-51c7-4f0e-9a63-2d7b8e4c1f05',
  update: '24.10.0.0',
  user: 'admin',
  password: 'harbour',
  token: 'LT-1',
  administration: 'A-1',
  settings: new KZWEB2.ServiceBasicConfiguration('', '', new KZWEB2.ServicePortsConfiguration()),
  certificate: 'C-1',
  pushClient: 'P1',
  display: 'D1',
  message: 'M-1',
  start: new Date(),
  end: new Date(),
};

/**
 * Whoever passes other ids has to give the full set, with the same types; spreading usualIds and
 * replacing a few does that.
 */
export type KnownIds = typeof usualIds;

/**
 * Object.entries keeps the order in which the names are written, so the order within a list is the
 * order of the calls. The parameter accepts any names and arguments; the check against the library
 * is the satisfies at the place where a list is written. The module KZWEB2 gets its name spelled
 * out because a module namespace has no constructor to take one from.
 */
const callsOf = (owner: object, calls: Record<string, readonly unknown[]>): Call[] =>
  Object.entries(calls).map(([name, more]) => ({
    name: `${owner === KZWEB2 ? 'KZWEB2' : owner.constructor.name}.${name}`,
    // The method is looked up when the call is sent, not when the list is built, so one that a
    // test has replaced in between is the one that runs. It is applied to its owner, since it
    // would lose its "this" otherwise. The callback goes first, as CallsOf demands, and the sample
    // arguments follow.
    send: (callback) => Reflect.apply(Reflect.get(owner, name), owner, [callback, ...more]),
  }));

/** Every call of the library. One that is new has to be added here before this compiles. */
export function createCalls(service: KZWEB2.Service, known: KnownIds = usualIds): Call[] {
  // Bookmark, export, search and metadata all use this one span. In usualIds both ends are set
  // while the module loads, so next to no time lies between them; a caller that wants a real span
  // has to bring its own.
  const { start, end } = known;
  // Made by hand from the known ids instead of fetched with getServers. So createCalls needs no
  // answer from the web service and can return its list at once.
  const gate = new KZWEB2.Server(service, 'North Gate', known.recorder, true, known.session);
  gate.canAutoLogin = true;
  const camera = new KZWEB2.Camera(gate, known.camera);
  // A view with an id of its own, as the list deletes it with deleteDigitalPtzCamera while later
  // calls, such as those of Search and ThumbnailSearch, still need the camera it was cloned from.
  const digitalView = Object.assign(camera.cloneCamera(), {
    id: known.digitalView,
    ptz: true,
    ptzType: 'digital',
    digitalPtzType: 'normal',
    digitalPtzTypes: ['normal'],
  });
  // Besides sending audio, it stands next to the camera in getSearch and getMetadata, so that
  // those are asked for both kinds of device.
  const microphone = new KZWEB2.AudioDevice(gate, 2, 'Intercom', true, true, true);
  const trigger = new KZWEB2.Trigger(gate, known.trigger);
  const map = new KZWEB2.Map(service, known.map, gate);
  const link = new KZWEB2.EventMonitorLink(
    service,
    null,
    known.link,
    new KZWEB2.EventMonitorLinkSource(known.session, known.camera, 1),
  );
  // Used twice: for the profile with the known name, which the calls update and in the end delete,
  // and for "Lunch", which createEventMonitorProfile is to create. Both hold the same link object.
  const profileOf = (name: string) =>
    new KZWEB2.EventMonitorProfile(service, name, 0, '', false, false, [link]);
  const profile = profileOf(known.profile);
  const serialPort = new KZWEB2.UartSerialDeviceConnectionInfo('COM1');
  const [font, letters, markers] = [
    new KZWEB2.FontInfo(),
    new KZWEB2.SerialCaseSensitivity(),
    new KZWEB2.SerialProfileMarkers(),
  ];
  // The one item matters: deleteItem takes bookmark.items itself as its list of arguments, so an
  // empty bookmark would leave it nothing to delete. As an array has no fixed length for the
  // compiler, the calls of the bookmark are checked by their names alone.
  const bookmark = new KZWEB2.Bookmark('Van', known.bookmark, start, end, [
    new KZWEB2.BookmarkItem(gate, known.camera, 0),
  ]);
  // It has a single camera, which is why applyDigitalPtzSettingsForSlot is called for slot 0. The
  // message to the wall carries the same view.
  const view = new KZWEB2.View('Door', null, [new KZWEB2.ViewCameraInfo(known.camera, gate, 'normal')], 1);
  const wall = new KZWEB2.VideoPushTarget('T1', 'Wall', [gate]);
  // The id is put in by hand, so that getStatus has a message to ask about even where sendMessage
  // has not been answered before.
  const message = Object.assign(new KZWEB2.VideoPushMessage(wall, '', view), { messageId: known.message });
  // Some of its operations move the web service to another address, or end the log-in that the others need.
  const { config: administration } = service.snapshot();
  // The token takes the place of a log-in, so an operation can be sent by itself, without
  // getAuthorization ahead of it. The restart settings keep the polling that goes with a restart
  // as short as they allow, or whoever sends that call would wait for it.
  Object.assign(administration, {
    authToken: known.administration,
    restartPollingInterval: 0,
    restartPollingMaxRetries: 0,
    restartPollingConfirmationsRequired: 1,
  });
  // Adding, updating and deleting share this object, so what the library may note on it when
  // adding is there for the later calls. getServers comes before deleteServer, while there is
  // still something to list. The remote server below goes the same way.
  const connection = new KZWEB2.ServiceServerConfiguration(1, '10.0.0.11', 22609);
  const remoteServer = new KZWEB2.ServiceRemoteServerConfiguration(1, 'barge');
  const doors = new KZWEB2.SecurityIntegrationsDevice(gate, 1);
  // getSensors comes before login in the list of these doors, so they need a token from the start,
  // with an expiry far enough away not to pass during a run.
  Object.assign(doors, { token: 'DT-1', tokenExpiration: new Date(2100, 0) });
  const device = new KZWEB2.DeviceConfig(257, 'Door', '10.20.0.100', 80, 'Acme');
  // The constructor is not told about the recorder, and neither updateDevice nor deleteDevice gets
  // it as an argument, so the device has to carry it. The same object is handed to addDevice
  // before, which keeps all three calls about one device.
  device.server = gate;
  // In this order, a list holds what the calls before it have made.
  return [
    ...callsOf(administration, {
      getAuthorization: ['admin', 'service'],
      addServer: [connection],
      updateServer: [connection],
      getServers: [],
      deleteServer: [connection],
      importWfx: ['[server]\naddress=10.0.0.11\nport=22609'],
      exportWfx: [],
      addRemoteServer: [remoteServer],
      updateRemoteServer: [remoteServer],
      getRemoteServers: [],
      deleteRemoteServer: [remoteServer],
      getRemoteServersSettings: [],
      setRemoteServersSettings: [new KZWEB2.ServiceRemoteServerSettingsConfiguration()],
      getDiscoveredServers: [],
      getLoggingSettings: [],
      setLoggingSettings: [new KZWEB2.ServiceLogFileConfiguration()],
      getLog: [],
      getBasicSettings: [],
      setBasicSettings: [known.settings],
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
      configureAcmeSSL: ['gate.test'],
      checkAcmeSSLStatus: [known.certificate],
      deleteSSLConfig: [],
      destroyAuthorization: [],
    } satisfies CallsOf<KZWEB2.ServiceConfig>),
    ...callsOf(administration.status, {
      checkConnectivity: [],
      getConfigStatus: [],
      getServerStatus: [],
    } satisfies CallsOf<KZWEB2.ServiceStatus>),
    ...callsOf(new KZWEB2.ServiceUpdate(administration.service, known.update), {
      downloadUpdate: [known.administration],
      downloadUpdateStatus: [known.administration],
      applyUpdate: [known.administration],
    } satisfies CallsOf<KZWEB2.ServiceUpdate>),
    ...callsOf(service, {
      getResourceKey: [],
      friendlyName: [],
      getAddresses: [],
      getCapabilites: [],
      version: [],
      confirmVersion: [],
      versionAtOnce: [],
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
      createEventMonitorProfile: [profileOf('Lunch')],
      getCases: [[gate]],
      createCase: [new KZWEB2.Case([gate], '', 'Break-in')],
      getBookmarks: [[gate]],
      createBookmark: [bookmark],
    } satisfies CallsOf<KZWEB2.Service>),
    ...callsOf(profile, {
      checkEventLinks: [60],
      update: [],
      pushNotificationSubscribe: [known.pushClient, link],
      pushNotificationUnsubscribe: [known.pushClient, link],
      addLink: [link],
      removeLink: [link],
      deleteProfile: [],
    } satisfies CallsOf<KZWEB2.EventMonitorProfile>),
    ...callsOf(link, { applyUpdate: [] } satisfies CallsOf<KZWEB2.EventMonitorLink>),
    ...callsOf(new KZWEB2.AnalyticRule(gate, 4, Number(known.camera)), {
      pushNotificationSubscribe: [known.pushClient],
      pushNotificationUnsubscribe: [known.pushClient],
    } satisfies CallsOf<KZWEB2.AnalyticRule>),
    ...callsOf(service.pushNotification, {
      getPublicKey: [],
      registerClient: [KZWEB2.PushNotificationClientType.FCM, 'device'],
      updateClientToken: [known.pushClient, 'device'],
      unregisterClient: [known.pushClient],
    } satisfies CallsOf<KZWEB2.PushNotification>),
    ...callsOf(new KZWEB2.VideoPush(known.display), {
      updateClient: [[gate], 'Wall', [1], 4],
      getTargets: [[gate]],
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
    ...callsOf(new KZWEB2.Case([gate], known.eventCase), {
      update: [],
      deleteCase: [],
      getBookmarks: [],
    } satisfies CallsOf<KZWEB2.Case>),
    ...callsOf(service.auth, {
      getType: [],
      authenticate: ['operator', 'pä ss&1'],
      logout: [],
    } satisfies CallsOf<KZWEB2.ServiceAuth>),
    ...callsOf(gate, {
      login: [known.user, known.password],
      loginToken: [known.user, known.token],
      loginStoredCredentials: [],
      logout: [],
      endSession: [],
      notifyUse: [],
      checkSession: [],
      getCameras: [],
      getAudioDevices: [],
      videoExport: [[camera], 'mp4', start, end],
      getSystemUsageInfo: [],
      getSystemPluginInfo: [],
      getSystemInformation: [],
      getUserGroups: [],
      getUsers: [],
      addUser: [new KZWEB2.UserGroup('Operators'), new KZWEB2.User(gate, 'kim'), 'secret'],
      getStatus: [[camera, trigger, map]],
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
      addDevice: [device, 'secret'],
    } satisfies CallsOf<KZWEB2.ServerConfig>),
    ...callsOf(device, {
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
    ...callsOf(Object.assign(camera, { digitalPtzTypes: ['normal'] }), {
      getThumbnailSearch: [start, end, 60],
      setName: ['Gate'],
      overrideRVW: ['secret'],
      getAssociations: [],
      createDigitalPtzCamera: ['normal'],
    } satisfies Partial<CameraCalls>),
    ...callsOf(digitalView, {
      getPtzPresets: [],
      ptzCanMove: ['up'],
      getDigitalPtzRectangle: [],
      setDigitalPtzRectangle: [0, 0, 320, 180],
      deleteDigitalPtzCamera: [],
    } satisfies Omit<
      CameraCalls,
      'getThumbnailSearch' | 'setName' | 'overrideRVW' | 'getAssociations' | 'createDigitalPtzCamera'
    >),
    ...callsOf(camera.config, {
      getOsdInfo: [],
      setOsdInfo: [new KZWEB2.CameraOsdInfo()],
      getAverageFrameSize: [],
    } satisfies CallsOf<KZWEB2.CameraConfig>),
    ...callsOf(new KZWEB2.ThumbnailSearch(known.thumbnails, camera), {
      notifyUse: [],
      logout: [],
    } satisfies CallsOf<KZWEB2.ThumbnailSearch>),
    ...callsOf(new KZWEB2.Search(known.search, [camera]), {
      setSpeed: [100],
      playing: [],
      step: ['+1'],
      getTime: [],
      getStatus: [],
      logout: [],
    } satisfies CallsOf<KZWEB2.Search>),
    ...callsOf(
      new KZWEB2.Metadata([new KZWEB2.MetadataInformation(camera)], [], start, end, known.metadata),
      {
        notifyUse: [],
        logout: [],
      } satisfies CallsOf<KZWEB2.Metadata>,
    ),
    ...callsOf(microphone, {
      sendAudio: [new Int16Array(8)],
    } satisfies CallsOf<KZWEB2.AudioDevice>),
    ...callsOf(doors, {
      getSensors: [],
      login: [new KZWEB2.SecurityIntegrationsDeviceCredsTraditional('guard', 'gate')],
      logout: [],
    } satisfies CallsOf<KZWEB2.SecurityIntegrationsDevice>),
    ...callsOf(new KZWEB2.SecurityIntegrationsDeviceSensor(doors, 102), {
      performAction: [1],
    } satisfies CallsOf<KZWEB2.SecurityIntegrationsDeviceSensor>),
    ...callsOf(new KZWEB2.SerialDevice(gate, 1, 'Till', serialPort, new KZWEB2.SerialDeviceLineInfo()), {
      getData: [],
      getStoredData: [known.search],
    } satisfies CallsOf<KZWEB2.SerialDevice>),
    ...callsOf(new KZWEB2.SerialProfile(gate, 1, 'Till', font, letters, markers), {
      getKeywords: [],
      getLineMasks: [],
      getReplacements: [],
      getRules: [],
    } satisfies CallsOf<KZWEB2.SerialProfile>),
    ...callsOf(service.websocket, { getConfig: [] }),
    ...callsOf(new KZWEB2.LegacyWebSocketHandler(service), { getConfig: [] }),
    ...callsOf(new KZWEB2.VideoExport(gate, known.videoExport), {
      getStatus: [],
      endExport: [],
    } satisfies CallsOf<KZWEB2.VideoExport>),
    ...callsOf(view, {
      applyDigitalPtzSettingsForSlot: [0, digitalView],
    } satisfies CallsOf<KZWEB2.View>),
    ...callsOf(KZWEB2, {
      getTriggers: [gate],
      getViews: [gate],
      getSearch: [[camera, microphone], start, end],
      getMetadata: [[camera, microphone], start, end],
      metadata: [[camera], start, end],
    } satisfies Partial<CallsOf<typeof KZWEB2>>),
  ];
}
