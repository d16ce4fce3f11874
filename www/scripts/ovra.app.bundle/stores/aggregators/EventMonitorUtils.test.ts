/*
 * Checks the texts that a monitored event shows for its source and its target, and the camera it
 * is traced to. A site is set up through the actions, then describe stores a link, renews the
 * session and reads the link back from the store before it asks for the names. The first table
 * covers the kinds of source and target on a single recorder. The second adds another recorder
 * with the same devices, where a bare name would be ambiguous.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { Permission } from '../../types/Permission';
import EventMonitoringStore from '../EventMonitoringStore';
import {
  getSourceNameForLink,
  getSourceString,
  getTargetNameForLink,
  getTargetString,
  sourceCameraForEvent,
} from './EventMonitorUtils';

const { VideoMotion, SoftTrigger, SecurityIntegration, SecurityIntegrationConnected, None } =
  KZWEB2.EventMonitorLinkSourceTypes;
const { Video, DigitalPreset, Audio, View } = KZWEB2.EventMonitorLinkTargetTypes;

beforeEach(() => ApplicationActions.resetAllData());

/** A recorder on which a trigger, a device and a sensor have the same id as a camera. */
function connectSite() {
  const { server } = connectRecorder(Permission.live.cameras);
  listDevices(server);
  return server;
}

/**
 * The names differ although the ids are equal, so a lookup among the wrong kind of item shows up
 * in the text. The sensor is handed over with its device, which is listed just before.
 */
function listDevices(server: KZWEB2.Server) {
  const device = new KZWEB2.SecurityIntegrationsDevice(server, 2, 'Panel');
  const sensor = new KZWEB2.SecurityIntegrationsDeviceSensor(device, 2, 'Hatch');
  SoftTriggerActions.fetchSoftTriggersSuccess(server, [new KZWEB2.Trigger(server, '2', 'Siren')]);
  SecurityIntegrationsActions.fetchDevicesSuccess(server, [device]);
  SecurityIntegrationsActions.fetchSensorsSuccess(device, [sensor]);
}

/**
 * The extra value of a source tells the kinds of sensor event apart: '-1' reads as an alert and
 * '1' as an alarm. With 'x' the kind reads Unknown, while the sensor is still named.
 */
type Sides = { source: [type: number, id: string, extra?: string]; target: [type: number, value: string] };

/** What the user reads of an event that the item 2 has raised. */
function describe({ source, target }: Sides, server: KZWEB2.Server) {
  const [type, id, extra] = source;
  const link = new KZWEB2.EventMonitorLink(server.service, null, 'a');
  link.source = new KZWEB2.EventMonitorLinkSource(server.sessionId, id, type, extra);
  link.target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, target[1], target[0], '1');
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night');
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  // Source and target were built with the former session id. Changing it after the profile is
  // stored means that the names come out right only if the recorder is still found for them.
  server.sessionId = 'renewed';
  const known = EventMonitoringStore.getLink('a');
  if (!known?.source || !known.target) throw new Error('The link has got lost.');
  // The '2' is the item that raised the event, which may differ from the one configured in the
  // link. The camera is undefined where the source is no camera, even though a camera with the id
  // 2 exists.
  return [
    getSourceString(known.source, getSourceNameForLink(known.source, '2')),
    getTargetString(known.target.type, getTargetNameForLink(known, '2')),
    sourceCameraForEvent(new KZWEB2.EventMonitorLinkEvent(known, '2'))?.name,
  ];
}

// An empty Video target means the camera that raised the event: motion on 2 gives 'Video - Camera
// 2', while a soft trigger with the id 2 leaves the bare 'Video'. A target that isn't found, such
// as camera 9, also leaves the bare kind.
test.each<Sides & { texts: [source: string, target: string, camera?: string] }>([
  // Any camera may trigger such a link: the configured one is another.
  {
    source: [VideoMotion, '1'],
    target: [Video, ''],
    texts: ['Motion - Camera 2', 'Video - Camera 2', 'Camera 2'],
  },
  {
    source: [SoftTrigger, '2'],
    target: [DigitalPreset, '3'],
    texts: ['Soft Trigger - Siren', 'Video - Camera 3 (Preset)'],
  },
  // No other camera has the preset.
  {
    source: [VideoMotion, '1'],
    target: [DigitalPreset, ''],
    texts: ['Motion - Camera 2', 'Video', 'Camera 2'],
  },
  { source: [SoftTrigger, '2'], target: [Video, ''], texts: ['Soft Trigger - Siren', 'Video'] },
  {
    source: [SecurityIntegration, '2', '-1'],
    target: [Audio, '1'],
    texts: ['Security Integration Alert - Hatch', 'Audio - Intercom'],
  },
  {
    source: [SecurityIntegration, '2', '1'],
    target: [View, 'Gates'],
    texts: ['Security Integration Alarm - Hatch', 'Saved View'],
  },
  { source: [SecurityIntegration, '2', 'x'], target: [99, ''], texts: ['Unknown - Hatch', 'Unknown'] },
  {
    source: [SecurityIntegrationConnected, '2'],
    target: [Video, '9'],
    texts: ['Security Integration Connection - Panel', 'Video'],
  },
  { source: [None, '2'], target: [Video, '1'], texts: ['Unknown', 'Video - Camera 1'] },
])('an event from $source to $target reads $texts, also after a new log-in', ({ texts, ...sides }) => {
  // Spelling out three elements gives rows without a camera an undefined third one. Otherwise
  // toEqual would compare arrays of different lengths and fail.
  expect(describe(sides, connectSite())).toEqual([texts[0], texts[1], texts[2]]);
});

// The recorder's name goes between the kind and the item, so 'Motion - Camera 2' becomes 'Motion -
// Recorder 1 - Camera 2'. 'Saved View' names no item and stays as it is.
test.each<Sides & { texts: [source: string, target: string] }>([
  {
    source: [VideoMotion, '2'],
    target: [Video, ''],
    texts: ['Motion - Recorder 1 - Camera 2', 'Video - Recorder 1 - Camera 2'],
  },
  {
    source: [SoftTrigger, '2'],
    target: [Audio, '1'],
    texts: ['Soft Trigger - Recorder 1 - Siren', 'Audio - Recorder 1 - Intercom'],
  },
  {
    source: [SecurityIntegration, '2', '1'],
    target: [View, 'Gates'],
    texts: ['Security Integration Alarm - Recorder 1 - Hatch', 'Saved View'],
  },
  {
    source: [SecurityIntegrationConnected, '2'],
    target: [View, 'Gates'],
    texts: ['Security Integration Connection - Recorder 1 - Panel', 'Saved View'],
  },
])('where another shop was set up alike, an event from $source reads $texts', ({ texts, ...sides }) => {
  const server = connectSite();
  // The second recorder is behind the same web service and gets a trigger, a device and a sensor
  // with the same ids and names, so the link's own recorder has to decide which is meant.
  listDevices(listRecorder(server.service, '2').server);
  expect(describe(sides, server).slice(0, 2)).toEqual(texts);
});
