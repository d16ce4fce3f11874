import * as KZWEB2 from '../../api-v2';
import { type PushNotificationType, PushNotificationTypes } from './PushNotificationTypes';

/*
 * The keys under which the stores file what belongs to a web service, a recorder or an item:
 *
 *   k3x9q2            web service
 *   k3x9q2/12/        recorder 12 behind it
 *   k3x9q2/12/|771    camera 771 of that recorder
 *   removed/SN-5/     the recorder with that serial number, while no web service in use has it (`stores/awaitRecorders.ts`)
 *
 * What belongs to a web service or a recorder is found by the beginning of its key. The keys stand in stored
 * documents and backups, so their forms must stay as they are.
 */

type Id = string | number;

export function getServiceKey({ slug }: Pick<KZWEB2.Service, 'slug'>): string {
  return slug;
}

/** @param legacy gives the key under which earlier versions filed the recorder, which named its address */
export function getServerKey({ service, id, detailInfo }: KZWEB2.Server, legacy = false): string {
  // Without the closing "/", what belongs to recorder 12 would also be found for recorder 1.
  return `${getServiceKey(service)}/${legacy ? (detailInfo?.address ?? '') : escapeId(id)}/`;
}

/** Tells a recorder from all others, whichever web service lists it. */
export const getRecorderIdentity = (server: KZWEB2.Server): string =>
  server.detailInfo?.serialNo || getServerKey(server);

/** The key of a recorder by its id alone, also where it isn't listed. */
export const genServerKey = (service: Pick<KZWEB2.Service, 'slug'>, id: string): string =>
  `${getServiceKey(service)}/${escapeId(id)}/`;

/** A web service may name its recorders as it likes, also with the marks that part a key. Few do, and keys are made all the time. */
const escapeId = (id: string) =>
  id.includes('/') || id.includes('|') ? id.replace(/[/|]/g, encodeURIComponent) : id;

/** Whether the text is the key, in either form, of a recorder behind the web service, known or not. */
export function isServerKeyForService(key: string, service: Pick<KZWEB2.Service, 'slug'>): boolean {
  const start = `${getServiceKey(service)}/`;
  return key.startsWith(start) && /^[^/]+\/$/.test(key.slice(start.length));
}

/** Whether a key is that of one of the given web services and recorders, or of something behind them. */
export function isOwnedBy(key: string, ownerKeys: readonly string[]): boolean {
  // In old backups, the key of one web service may begin with that of another.
  return ownerKeys.some(
    (owner) => key.startsWith(owner) && ['/', '|', undefined].includes(key[owner.length]),
  );
}

/**
 * The entries of a record that belong neither to the web services and recorders with the given keys nor to anything
 * behind them; the very same record when that is all of them.
 */
export function withoutOwners<Value>(
  record: Readonly<Record<string, Value>>,
  ...ownerKeys: readonly string[]
): Readonly<Record<string, Value>> {
  const entries = Object.entries(record);
  const kept = entries.filter(([key]) => !isOwnedBy(key, ownerKeys));
  return kept.length === entries.length ? record : Object.fromEntries(kept);
}

export function genServerItemKey(server: KZWEB2.Server, id: Id): string {
  return itemKey(getServerKey(server), id);
}

export function getCameraKey({ server, id }: KZWEB2.Camera): string {
  return genServerItemKey(server, id);
}

export function getAudioDeviceKey({ server, id }: KZWEB2.AudioDevice): string {
  return genServerItemKey(server, id);
}

export function getTriggerKey({ server, id }: KZWEB2.Trigger): string {
  return genServerItemKey(server, id);
}

export function getSecurityIntegrationDeviceKey({ server, id }: KZWEB2.SecurityIntegrationsDevice): string {
  return genServerItemKey(server, id);
}

/** Does not name the sensor's device, so that device 5 and sensor 5 of a recorder have the same key. */
export function getSecurityIntegrationSensorKey(sensor: KZWEB2.SecurityIntegrationsDeviceSensor): string {
  return genServerItemKey(sensor.device.server, sensor.id);
}

/** Names the device too, in which alone a sensor's id is its own. Wherever it isn't stored, a sensor goes by this key. */
export function getDeviceSensorKey({
  device,
  id,
}: Pick<KZWEB2.SecurityIntegrationsDeviceSensor, 'device' | 'id'>): string {
  return itemKey(getSecurityIntegrationDeviceKey(device), id);
}

/** That of the web service behind which a recorder is. A web service has its own. */
export const serviceKeyFromServerKey = (key: string): string => key.replace(/\/.*/s, '');
export const serverKeyFromItemKey = (key: string): string => key.replace(/\|.*/s, '');
/** The id that an item has on its recorder. */
export const itemIdFromKey = (key: string): string => key.slice(key.indexOf('|') + 1);

export const serverKeyFromCameraKey = serverKeyFromItemKey;
export const serverKeyFromTriggerKey = serverKeyFromItemKey;
export const serverKeyFromAudioDeviceKey = serverKeyFromItemKey;

export function getAnalyticRuleKey({ server, id }: KZWEB2.AnalyticRule): string {
  return itemKey(server ? getServerKey(server) : '', id);
}

/** The key of a rule by the ids alone, also where its recorder isn't listed. */
export const genAnalyticRuleKey = (service: KZWEB2.Service, serverId: string, ruleId: number): string =>
  itemKey(genServerKey(service, serverId), ruleId);

/** The name tells the profiles of a web service apart. */
export function getEventMonitorProfileKey({ service, name }: KZWEB2.EventMonitorProfile): string {
  return itemKey(service ? getServiceKey(service) : '', name);
}

export function getVideoPushTargetKey({ servers: [server], id }: KZWEB2.VideoPushTarget): string {
  return itemKey(server ? getServiceKey(server.service) : '', id);
}

/** What a push subscription is filed under; empty when the source is not of the given type. */
export function getSubscriptionKey(
  source: KZWEB2.EventMonitorLink | KZWEB2.AnalyticRule,
  type: PushNotificationType,
): string {
  const { eventMonitoring, analyticRule } = PushNotificationTypes;
  if (type === eventMonitoring && source instanceof KZWEB2.EventMonitorLink) return source.guid;
  if (type === analyticRule && source instanceof KZWEB2.AnalyticRule) return getAnalyticRuleKey(source);
  return '';
}

export const itemKey = (owner: string, id: Id): string => `${owner}|${id}`;
