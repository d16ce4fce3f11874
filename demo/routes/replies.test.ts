/*
 * Guards the shape of the replies: each row of the table becomes a test that asks a fresh service
 * for one address and looks for the members that clients read. Only their presence counts, so a
 * member that is renamed or left out fails, while a wrong value goes unnoticed. A path through a
 * list, such as `Views.0`, also fails if the list is empty, so the recorder northGate needs data
 * for it.
 */
import { expect, test } from 'vitest';
import type { urls } from '../../www/scripts/api-v2/head/urls';
import { startService } from '../testing/startService';

/**
 * Shared by the group in the recorder list and the groups of userGroups, where `managed` is added.
 * The names stand one space apart, because the test splits at each space; two in a row would make
 * an empty name.
 */
const GROUP = 'name role permissions priorities guid cameras audios serials softTriggers';
/**
 * The last one, `group`, is there only for a recorder that reports its group; one that reports
 * flags or nothing would fail the row of getServerList. The others are what describeRecorder sets
 * in every case.
 */
const RECORDER = 'name address port model serial version daysRecordedVideo licenseInfo group';
/**
 * What serial devices of both kinds have; the rows add the settings of the line for `uart`, and
 * address and ports for `ip`.
 */
const SERIAL_DEVICE = 'id name maxLineLength lineEnding timeout use profile';
/**
 * The table is built before any log-in, so the rows can't take the session from logIn. They count
 * on a fresh service giving this one, 31 in hexadecimal, to its first log-in. The id of the map in
 * the `status` row starts with it too: 0x1f_10.
 */
const s = '0x1f';

type Reply = {
  name: keyof typeof urls;
  /**
   * Without a query the request names no session. The same name may come twice, since the query
   * decides on the answer: `audio` alone tells `formats`, and with a session it tells a list named
   * `audio`.
   */
  query?: Record<string, string>;
  /** The members that clients read, by where they stand in the reply. */
  members: Record<string, string>;
};

// A place is a path of dots, in which a number counts from 0 in a list, and '' is the reply
// itself. Members may be paths as well: `config.lastUpdated` at `statuses.0` is looked up as
// `statuses.0.config.lastUpdated`. Some rows need more than one entry: `slots.3` takes a layout of
// at least four slots, and `Cameras.1` a second camera.
test.each<Reply>([
  { name: 'version', members: { '': 'version availableVersion' } },
  { name: 'configUpdateStatus', query: { s }, members: { 'statuses.0': 'sessionId config.lastUpdated' } },
  { name: 'serviceInfo', members: { '': 'name capabilities.pushnotifications_fcm' } },
  { name: 'addresses', members: { 'addresses.internal.0': 'protocol host port' } },
  { name: 'resourceKey', query: { output: 'json' }, members: { '': 'key' } },
  { name: 'audio', members: { '': 'formats.0' } },
  { name: 'videoexport', query: { output: 'json' }, members: { '': 'formatTypes.0' } },
  {
    name: 'health',
    members: {
      '': 'uptime servers streams.compressed streams.uncompressed',
      version: 'service kzapi webServer',
      os: 'system release version machine processor node',
      'processes.0': 'name cpu ram serverId',
      system: 'cores memory.total memory.available cpu',
    },
  },
  { name: 'auth', query: { output: 'json' }, members: { '': 'type info' } },
  {
    name: 'getServerList',
    query: { output: 'json' },
    members: {
      '': 'CSRF',
      'list.0': `id login canAutoLogin managedFeatures ${RECORDER}`,
      'list.0.group': GROUP,
    },
  },
  { name: 'login', query: { s, action: 'notify' }, members: { '': 'success' } },
  { name: 'login', query: { s, action: 'verify' }, members: { '': 'isValid' } },
  {
    name: 'getViewList',
    query: { s },
    members: {
      'Folders.folders.Site': 'id folders',
      'Views.0': 'id name folder layout order description audioInput.id audioInput.server',
      'Views.0.layout_info': 'name width height length widescreen',
      'Views.0.layout_info.slots.3': 'x y width height',
      'Views.0.items.0': 'id server type slot digitalPtzType',
    },
  },
  { name: 'map', query: { s, legacy: 'true' }, members: { 'maps.0': 'rootServer' } },
  {
    name: 'map',
    query: { s, legacy: 'false' },
    members: {
      'maps.0': 'id parent name description servers.0',
      'maps.0.items.0': 'id server type shape x y caption color rotation flags',
    },
  },
  {
    name: 'groups',
    query: { s },
    members: { 'groups.0': 'id name description icon', 'groups.0.items.0': 'id server type' },
  },
  {
    name: 'tours',
    query: { s },
    members: {
      'folders.folders.0': 'id name folders',
      'tours.0': 'name description folder_id',
      'tours.0.views.0': 'index dwell view',
    },
  },
  {
    name: 'eventMonitoring',
    query: { s },
    members: {
      'profiles.0': 'name type description showEventsList showNewestEvent',
      'profiles.0.events.0': 'guid priority confirm timeout message',
      'profiles.0.events.0.source': 'server id type extra any',
      'profiles.0.events.0.target': 'server value type extra folders',
    },
  },
  {
    name: 'bookmarkCases',
    query: { s },
    members: { 'cases.0': 'servers.0 guid name description bookmarks' },
  },
  {
    name: 'bookmark',
    query: { s },
    members: {
      'bookmarks.0': 'name guid start end description size case',
      'bookmarks.0.items.0': 'server id type',
    },
  },
  {
    name: 'getCameraList',
    query: { s, showAll: '1' },
    members: {
      '': 'timezone timezone_minutes',
      'Cameras.0':
        'id ctx name ptz disabled state OSD digitalPtz formats resolution.width resolution.height quality ' +
        'frameRate parentId rotation streamFormats isSearchOnly isRVWConfigured isRVWOverride',
      'Cameras.1': 'p i d ctx',
    },
  },
  {
    name: 'audio',
    query: { s },
    members: { 'audio.0': 'id name enabled input output format frequency isSearchOnly' },
  },
  {
    name: 'videoexport',
    query: { s, camera: '771', start: '2024-03-05T07:08:09Z', end: '2024-03-05T07:09:09Z', format: 'mp4' },
    members: { '': 'export_id filenames.0' },
  },
  {
    name: 'serverUsers',
    query: { s },
    members: { 'users.0': 'username level address streams audit instanceName' },
  },
  { name: 'serverPlugins', query: { s }, members: { 'plugins.0': 'name filename version isOpen openCode' } },
  {
    name: 'systemInfo',
    query: { s },
    members: {
      '': 'systemName utf8Enabled serialNumber modelNumber motherboard bios processor totalMemory os runningSince',
    },
  },
  { name: 'userGroups', query: { s }, members: { 'groups.0': `${GROUP} managed` } },
  { name: 'users', query: { s }, members: { 'users.0': 'name groupName accountType isOrphaned managed' } },
  {
    name: 'deviceTypes',
    query: { s },
    members: {
      'deviceTypes.0':
        'name defaultUser defaultPassword defaultPort defaultConnectionProtocol connectionProtocolOptions',
    },
  },
  {
    name: 'devices',
    query: { s },
    members: {
      'devices.0':
        'id name host port type model macAddress firmware enabled isConnected user serial videoStandard connectionProtocol',
      'devices.0.cameras.0': 'cameraId parentCameraId name isPrimary',
    },
  },
  {
    name: 'status',
    query: { camera: '771', trigger: '3', map: `${s}_10`, s },
    members: {
      'camera.0': 'id status.motion status.loss',
      'trigger.0': 'id status.state',
      'map.0': 'id status.motion status.loss',
      'statuses.0': 'sessionId loss motion alarm serverStatus',
    },
  },
  {
    name: 'securityIntegrationDevices',
    query: { s },
    members: {
      'devices.0': 'id name host port type enabled connectionStatus firmware serial user auth',
    },
  },
  {
    name: 'serverSerialInfo',
    query: { s },
    members: {
      serial: 'uart ip uses ipTypes',
      'serial.supports': 'advancedLineEnding sotMarkers xmlFormatting replace rules',
    },
  },
  {
    name: 'serialDevices',
    query: { s },
    members: {
      'uart.0': `${SERIAL_DEVICE} port baudRate dataBits stopBits parity flowControl`,
      'ip.0': `${SERIAL_DEVICE} address type ipPort remotePort`,
    },
  },
  {
    name: 'serialProfiles',
    query: { s },
    members: {
      'profiles.0': 'id name retention markers.type markers.start markers.end',
      'profiles.0.display': 'fontName fontSize fontStyle fontColor fontFamily fontWeight underline',
      'profiles.0.caseSensitivity': 'transmissionMarkers keywords masks replacements rules',
    },
  },
  { name: 'events', query: { s }, members: { 'events.0': 'event time device extra.item extra.type' } },
  {
    name: 'analyticRules',
    query: { s },
    members: {
      'rules.0': 'ruleId deviceId name sourceType sourceId.id metadataEnabled',
      'rules.0.osdInfo': 'bgColor bgOpacity borderColor borderOpacity',
      'rules.0.metadataTemplates.0': 'key valueType',
    },
  },
])('$name $query has every member that clients read', async ({ name, query, members }) => {
  // A new service for each row, so that no row depends on another and the log-in below is the
  // first.
  const { get, logIn } = await startService({ recorders: ['northGate'] });
  await logIn(1, 'admin', 'gate');
  const { status, body } = await get(name, query);
  // Checked first, so that an error status shows as such and not as a missing member.
  expect(status).toBe(200);
  for (const [place, names] of Object.entries(members)) {
    for (const member of names.split(' ')) {
      // With an empty place the member stands alone, because a path that begins with a dot would
      // look elsewhere. A member that is null counts as present.
      expect(body).toHaveProperty(place ? `${place}.${member}` : member);
    }
  }
});
