/*
 * Holds the client's tables of numbers and paths against lists written by hand. The first group
 * goes the whole way: the demo web service sends a number, the client reads the reply, and what
 * arrives in the result must equal the table's member of that name. `CALLS` supplies the reply and
 * the request for it, `readNumbers` unfolds the short lists, and `valueAt` picks one value out of
 * a nested result. The second group compares tables directly, without a request, and the last test
 * does the same for the paths of commands.
 */
import { expect, test } from 'vitest';
import { resultsOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

/*
 * The demo web service takes its numbers and paths from the same tables as the client, so the two would agree on a wrong one.
 * Here the numbers of real web services, and the paths of their commands, are written out by hand.
 */

const { urls } = KZWEB2;

/**
 * Ties a reply to the request that reads it: the demo answers at `path` with `reply(n)`, and `ask`
 * has to send its request there.
 */
type Call = {
  path: string;
  /** A reply that has the number in every place where one of these tables counts. */
  reply(n: number): object;
  /**
   * The gate is the starting point even where the request belongs to its service, a camera or an
   * export, so that one loop can send them all.
   */
  ask(gate: KZWEB2.Server, callback: (status: KZWEB2.ResponseStatus, result?: unknown) => void): void;
};

const time = '2024-03-05T07:08:09Z';
const server = '0x1f';

/**
 * `satisfies` checks each entry but keeps the literal keys, so that a case below can only name a
 * call that exists.
 */
const CALLS = {
  archiveTargets: {
    path: urls.archiveTargets,
    // One reply serves two cases, which read the same number at different places: `0.type` and
    // `0.upload.expirationType`.
    reply: (n) => ({ archiveTargets: [{ id: 1, type: n, upload: { expirationType: n } }] }),
    ask: (gate, callback) => gate.configuration.getArchiveTargets(callback),
  },
  association: {
    path: urls.associationsCamera,
    // Five cases share this reply. The places they read are those of the client's result, not of
    // the reply: `overlayStyle`, for one, arrives as `style`.
    reply: (n) => ({
      association: { items: [{ id: 1, type: n, extra: n }], label: n, overlayStyle: n, position: n },
    }),
    ask: (gate, callback) => new KZWEB2.Camera(gate, 771).getAssociations(callback),
  },
  audio: {
    path: urls.audio,
    // The client hands `format` on as `nativeFormat`, which is where the case looks for it.
    reply: (n) => ({ audio: [{ id: 1, format: n }] }),
    ask: (gate, callback) => gate.getAudioDevices(callback),
  },
  bookmarks: {
    path: urls.bookmark,
    reply: (n) => ({
      bookmarks: [{ name: 'Van', guid: 'b1', start: time, end: time, items: [{ server, id: 1, type: n }] }],
    }),
    ask: (gate, callback) => gate.service.getBookmarks(callback, [gate]),
  },
  events: {
    path: urls.events,
    // In the result `event` has become `type`, and `extra` has become `extraInfo`; hence the
    // places `0.type` and `0.extraInfo.type`.
    reply: (n) => ({ events: [{ event: n, time, extra: { item: 1, type: n } }] }),
    ask: (gate, callback) => gate.getEvents(callback),
  },
  export: {
    path: urls.videoexport,
    reply: (n) => ({ status: n }),
    ask: (gate, callback) => new KZWEB2.VideoExport(gate, 'e1').getStatus(callback),
  },
  groups: {
    path: urls.groups,
    reply: (n) => ({ groups: [{ id: 1, icon: n, items: [{ id: 1, server, type: n }] }] }),
    ask: (gate, callback) => gate.service.getGroups(callback, gate),
  },
  health: {
    path: urls.health,
    reply: (n) => ({ servers: [{ passthroughError: n }] }),
    ask: (gate, callback) => gate.service.getHealth(callback),
  },
  maps: {
    path: urls.map,
    // Caption and flags are plain numbers here but not in the result: the caption is read at
    // `caption.position`, and the flags come out as a list. Since each flag is sent alone, it's
    // the first entry: 4 is found at `flags.0`.
    reply: (n) => ({
      maps: [
        { id: 1, rootServer: server, items: [{ id: 1, server, type: n, shape: n, caption: n, flags: n }] },
      ],
    }),
    ask: (gate, callback) => gate.service.getMaps(callback, gate),
  },
  osd: {
    path: urls.camera,
    // The colour travels as one number: red, written 0xFF0000 below, is sent as 16711680 and read
    // at `fontColor`.
    reply: (n) => ({ camera: { osdInfo: { position: n, kzFontColor: n } } }),
    ask: (gate, callback) => new KZWEB2.Camera(gate, 771).config.getOsdInfo(callback),
  },
  rules: {
    path: urls.analyticRules,
    reply: (n) => ({ rules: [{ ruleId: 1, metadataTemplates: [{ key: 'speed', valueType: n }] }] }),
    ask: (gate, callback) => gate.getAnalyticRules(callback),
  },
  status: {
    path: urls.status,
    reply: (n) => ({ statuses: [{ sessionId: server, serverStatus: n }] }),
    ask: (gate, callback) => gate.getServerStatus(callback),
  },
  triggers: {
    path: urls.trigger,
    reply: (n) => ({ Triggers: [{ id: 1, state: n }] }),
    ask: (gate, callback) => KZWEB2.getTriggers(callback, gate),
  },
  userGroups: {
    path: urls.userGroups,
    reply: (n) => ({ groups: [{ priorities: [{ priority: n, value: 5 }] }] }),
    ask: (gate, callback) => gate.getUserGroups(callback),
  },
  users: {
    path: urls.users,
    reply: (n) => ({ users: [{ name: 'kim', accountType: n }] }),
    ask: (gate, callback) => gate.getUsers(callback),
  },
} satisfies Record<string, Call>;

/** Reads names that are numbered from 0, or from the last number given: "on=5 off" is on 5, off 6. */
function readNumbers(names: string): Record<string, number> {
  // The number for the next name that brings none of its own.
  let next = 0;
  // Splitting at any run of blanks lets a list go over several lines. It must not begin or end
  // with one, or an empty name would take a number too.
  const entries = names.split(/\s+/).map((entry) => {
    // The default steps in only where there is no "=": "black=0" yields the text "0", which is
    // kept.
    const [name, number = next] = entry.split('=');
    // Counting goes on from a given number, also a negative one: "unknown=-1 off on" gives -1, 0
    // and 1, and "bottomLeft=7 bottomCenter" gives 7 and 8. `Number` reads hexadecimal text as
    // well.
    next = Number(number) + 1;
    return [name, Number(number)];
  });
  return Object.fromEntries(entries);
}

/**
 * Follows a dotted place inwards, with list indexes as names: "servers.0.passthroughError" takes
 * three steps. `Object` turns null or undefined into an empty object, as `Reflect.get` throws on
 * anything else, so a missing step ends in undefined and shows up in the comparison. A name
 * without a dot picks an export of the library.
 */
const valueAt = (value: unknown, place: string) =>
  place.split('.').reduce((outer, name) => Reflect.get(Object(outer), name), value);

/**
 * Shared by the items of groups and of maps, whose two tables have to agree on these numbers.
 */
const ITEM_TYPES = 'none camera audio serial group softTrigger inputTrigger';

// Each row gives the exported table, the call that brings its numbers, the place in the result
// where they arrive, and the expected names in the notation of `readNumbers`.
test.each<[table: keyof typeof KZWEB2, call: keyof typeof CALLS, place: string, names: string]>([
  ['accountTypes', 'users', '0.accountType', 'local ldap'],
  ['archiveExpirationType', 'archiveTargets', '0.upload.expirationType', 'none atLeast atMost'],
  ['archiveTargetType', 'archiveTargets', '0.type', 'none smb nfs iscsi cloud aws_s3 cloud_drive_2'],
  ['associationLabel', 'association', 'label', 'unknown=-1 none customFont'],
  [
    'associationPtzType',
    'association',
    'items.0.extra',
    'mechanicalPreset digitalPreset listMechanicalPresets listDigitalPresets toggleDigitalPtz',
  ],
  [
    'associationType',
    'association',
    'items.0.type',
    `none recordVideo videoOutput audioInput audioOutput serialPort inputTrigger outputTrigger softTrigger
    analytics securityIntegrations digitalPtz replay autoExport autoFocus suspectTracking`,
  ],
  ['audioDeviceNativeFormatTypes', 'audio', '0.nativeFormat', 'none=-1 pcm adpcm mp2 mp3 aac g726'],
  ['bookmarkItemTypes', 'bookmarks', '0.items.0.type', 'camera audio serial event'],
  [
    'EventItemType',
    'events',
    '0.extraInfo.type',
    'unknown camera audio inputTrigger serialKeyword serialProfile analyticsRule securityIntegrationSensor',
  ],
  ['eventMetadataValueType', 'rules', '0.metadataTemplates.0.valueType', 'unknown number string wkt'],
  [
    'EventType',
    'events',
    '0.type',
    `unknown videoMotion videoLoss inputTrigger serialPort serialProfile buttonInput deviceFailure
    deviceTemperature deviceFan devicePowerSupply storage videoThrottling=13 systemVoltage systemTemperature
    systemFan archiveConnection archiveTask recordContentAge archiveContentAge ipCameraConnection softTrigger
    timeTrigger analytics outboundConnection securityIntegrationConnection securityIntegrationAlert
    securityIntegrationAlarm serialPortConnection`,
  ],
  [
    'fontColor',
    'osd',
    'fontColor',
    `white=0xFFFFFF aqua=0x00FFFF fushia=0xFF00FF yellow=0xFFFF00 silver=0xC0C0C0 red=0xFF0000 blue=0x0000FF
    gray=0x808080 teal=0x008080 purple=0x800080 olive=0x808000 black=0 maroon=0x800000 green=0x008000 navy=0x000080`,
  ],
  ['groupIconTypes', 'groups', '0.icon', 'none factory court house skyscraper station office'],
  ['groupItemTypes', 'groups', '0.items.0.type', ITEM_TYPES],
  ['groupPriorityTypes', 'userGroups', '0.priorities.0.priority', 'none ptz twoWayAudio client'],
  ['mapItemCaptionPositionTypes', 'maps', '0.items.0.caption.position', 'none right left top bottom'],
  ['mapItemFlagTypes', 'maps', '0.items.0.flags.0', 'autocontext=1 mirror=2 outputHint=4'],
  ['mapItemShapeTypes', 'maps', '0.items.0.shape', 'none unknown balloon square pin'],
  ['mapItemTypes', 'maps', '0.items.0.type', ITEM_TYPES],
  ['osdPosition', 'osd', 'position', 'none topLeft topCenter topRight bottomLeft=7 bottomCenter bottomRight'],
  ['overlayPosition', 'association', 'position', 'unknown=-1 none right left top bottom'],
  ['overlayStyle', 'association', 'style', 'unknown=-1 persistent hover'],
  ['serverPassthroughErrors', 'health', 'servers.0.passthroughError', 'none loginError connectError'],
  ['serverStatus', 'status', 'serverStatus', 'normal alarm motion'],
  ['triggerState', 'triggers', '0.state', 'unknown=-1 off on'],
  ['videoExportStatusTypes', 'export', 'status', 'notStarted pending exporting completed failure'],
])('a reply is read by the numbers of %s', async (table, call, place, names) => {
  const { demo, gate } = await startRecorders();
  const { path, reply, ask }: Call = CALLS[call];
  const numbers = Object.entries(readNumbers(names));
  // Lines up one reply for each name. For "normal alarm motion" these carry 0, 1 and 2, and the
  // loop below has to ask exactly three times, in the same order.
  await demo.answer(path, ...numbers.map(([, n]) => ({ body: { success: true, ...reply(n) } })));

  const read: Record<string, unknown> = {};
  // One request after the other: sent together, they could get each other's replies, and a number
  // would land under the wrong name.
  for (const [name] of numbers) {
    const [result] = await resultsOf((callback) => ask(gate, callback));
    read[name] = valueAt(result, place);
  }
  // The table may have members that the list lacks, but each listed name must have the number that
  // the client has read.
  expect(valueAt(KZWEB2, table)).toMatchObject(read);
});

// The library turns these into records of their own as it reads them, or only sends them.
test.each<[table: keyof typeof KZWEB2, names: string]>([
  ['analyticRuleSourceType', 'unknown camera audio'],
  ['ViewSlotItemTypes', 'none camera audio serial group softTrigger ioTrigger timeTrigger'],
  [
    'VideoPushCapabilities',
    'liveVideo liveAudio liveSerial liveDigitalPtz liveTours liveCustomLayouts liveFullScreen liveMaps',
  ],
  ['VideoPushApplications', 'web mobile'],
  ['VideoPushDisplaySettings', 'fullScreen hideToolbar hideNavbar'],
  ['VideoPushMessageTypes', 'invalid=-1 displaySettings liveViews liveTours'],
  ['PushNotificationClientType', 'APNS GCM MPNS FCM'],
  ['securityIntegrationsAuthType', 'none userPass accessCode'],
  [
    'securityIntegrationsDeviceConnectionStatus',
    `uninitialized notConnected connecting authenticating requestingData connectionSuccessful connectionError
    invalidCredentials lastCommandFailed operatorError internalError invalidCommand invalidDataFormat`,
  ],
  ['securityIntegrationsSensorType', 'none door lock reader rex relay input partition zone'],
  ['securityIntegrationsSensorDirection', 'none in out'],
  [
    'securityIntegrationsSensorAction',
    `lock=1 unlock activate deactivate arm armAway armStay armNoEntryDelay disarm enableReader disableReader
    inputSupervised inputUnsupervised`,
  ],
  [
    'securityIntegrationsSensorState',
    `locked=1 unlocked activated deactivated armed partitionArmedAway partitionArmedStay partitionArmedNoEntryDelay
    disarmed readerEnabled readerDisabled inputSupervised inputNotSupervised notMonitoring stateError lockFailure
    doorOpen doorForcedOpen doorOpenTooLong readerAccessDenied readerAccessGranted rexDenied rexGranted
    inputAlarmed intrusionAlarmed zoneOpen zoneAlarm preArm preDisarm partitionNotReady`,
  ],
  ['securityIntegrationsSensorAlarm', 'none input intrusion zone doorForcedOpen doorOpenTooLong'],
  ['securityIntegrationsSensorErrorType', 'none invalidSession'],
])('%s has the numbers of the web service', (table, names) => {
  // Stricter than the match above: a member that the list lacks fails here too, so a new one must
  // be added to both.
  expect(valueAt(KZWEB2, table)).toEqual(readNumbers(names));
});

test('every command goes to the path where the web service carries it out', () => {
  // Only the listed paths are held fast; `urls` may contain others.
  expect(urls).toMatchObject({
    audio: 'audio.web', // talking
    auth: 'auth.web',
    authLogout: 'auth.web/logout',
    digitalPtz: 'digitalptz.web',
    login: 'login.web',
    logout: 'logout.web',
    ptz: 'ptz.web',
    securityIntegrationsDeviceLogin: 'securityintegrations.web/login',
    securityIntegrationsDeviceSensors: 'securityintegrations.web/sensors', // locks, arms, switches
    speed: 'playspeed.web',
    step: 'step.web',
    time: 'time.web',
    trigger: 'trigger.web',
    videoexport: 'videoexport.web',
    videopushMessage: 'videopush.web/message',
  });
});
