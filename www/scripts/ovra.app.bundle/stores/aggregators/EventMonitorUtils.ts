import * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import { formatString } from '../../libs/UiUtils';
import { type Camera, toCamera } from '../../types/Camera';
import { getCameraKey } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import { getLinkSideServer, type LinkSide } from '../eventMonitoring/linkSides';
import { findSource, findTarget, isCameraSource } from './eventLinks';
import { may } from './may';
import { nameInPlace } from './placeOf';

/* What the user reads of a link, and of the events that it raises. */

const sourceTypes = KZWEB2.EventMonitorLinkSourceTypes;
const targetTypes = KZWEB2.EventMonitorLinkTargetTypes;

/** Untranslated. What a sensor reports depends on the link, so it has no text here. */
const sourceTypeName: Readonly<Record<number, string | undefined>> = {
  [sourceTypes.VideoMotion]: KZ.N_('Motion'),
  [sourceTypes.VideoLoss]: KZ.N_('Video Loss'),
  [sourceTypes.DisconnectVideo]: KZ.N_('Video Disconnected'),
  [sourceTypes.DisconnectDevice]: KZ.N_('Device Disconnected'),
  [sourceTypes.SoftTrigger]: KZ.N_('Soft Trigger'),
  [sourceTypes.SecurityIntegrationConnected]: KZ.N_('Security Integration Connection'),
  [sourceTypes.Default]: KZ.N_('Default'),
};

/** Untranslated. */
const targetTypeName: Readonly<Record<number, string | undefined>> = {
  [targetTypes.None]: KZ.N_('None'),
  [targetTypes.View]: KZ.N_('Saved View'),
  [targetTypes.Video]: KZ.N_('Video'),
  [targetTypes.DigitalPreset]: KZ.N_('Video'), // the name behind it tells the preset
  [targetTypes.Tour]: KZ.N_('Tour'),
  [targetTypes.Audio]: KZ.N_('Audio'),
  [targetTypes.Sound]: KZ.N_('Sound'),
  [targetTypes.Log]: KZ.N_('Log'),
};

/** By the link's `extraId`. */
const sensorReports: ReadonlyMap<string, string> = new Map([
  ['-1', KZ.N_('Security Integration Alert')],
  ['1', KZ.N_('Security Integration Alarm')],
]);

/** Who may not watch a recorder's cameras isn't told what it has, either. */
function isNamed(side: LinkSide): boolean {
  const server = getLinkSideServer(side);
  return server !== undefined && may('watch', server);
}

/**
 * The name of what triggers a link, which tells the place where others have that name.
 *
 * @param id that of the item which has raised an event; without it the link's own item is named
 */
export function getSourceNameForLink(
  source: KZWEB2.EventMonitorLinkSource | null,
  id?: ItemId,
): string | undefined {
  const item = source && isNamed(source) ? findSource(source, id) : undefined;
  return item && nameInPlace(item);
}

/**
 * The same of the camera or the audio device that a link shows or plays.
 *
 * @param sourceId the item which has raised an event, since that may be what is shown
 */
export function getTargetNameForLink(
  link: KZWEB2.EventMonitorLink,
  sourceId: ItemId = link.source?.id ?? '',
): string | undefined {
  if (!link.target || !isNamed(link.target)) return undefined;
  const target = findTarget(new KZWEB2.EventMonitorLinkEvent(link, sourceId));
  if (target?.kind === 'camera') return nameInPlace(target.camera);
  return target?.kind === 'audio' ? nameInPlace(target.device) : undefined;
}

/** The camera that has raised an event, if it was one. */
export function sourceCameraForEvent({
  eventLink,
  sourceId,
}: KZWEB2.EventMonitorLinkEvent): Camera | undefined {
  const source = eventLink?.source;
  if (!source || !isCameraSource(source) || !isNamed(source)) return undefined;
  const camera = findSource(source, sourceId);
  if (!(camera instanceof KZWEB2.Camera)) return undefined;
  return CameraStore.getCameraByKey(getCameraKey(camera)) ?? toCamera(camera);
}

/** What kind of thing triggers a link, untranslated; nothing where it is of no known kind. */
export function findSourceKind(source: KZWEB2.EventMonitorLinkSource | null): string | undefined {
  if (source?.type === sourceTypes.SecurityIntegration) return sensorReports.get(`${source.extraId}`);
  return source ? sourceTypeName[source.type] : undefined;
}

/** The same of what a link shows or does. */
export const findTargetKind = (targetType: number = targetTypes.None): string | undefined =>
  targetTypeName[targetType];

export function getSourceString(source: KZWEB2.EventMonitorLinkSource | null, sourceName?: string): string {
  const text = KZ._(findSourceKind(source) ?? KZ.N_('Unknown'));
  return sourceName ? formatString(KZ._('{0} - {1}'), [text, sourceName]) : text;
}

export function getTargetString(targetType: number | undefined, targetName?: string): string {
  const text = KZ._(findTargetKind(targetType) ?? KZ.N_('Unknown'));
  if (!targetName) return text;
  const isPreset = targetType === targetTypes.DigitalPreset;
  return formatString(isPreset ? KZ._('{0} - {1} (Preset)') : KZ._('{0} - {1}'), [text, targetName]);
}

export const priorityStringForEvent = ({ eventLink }: KZWEB2.EventMonitorLinkEvent): string =>
  formatString(KZ._('Priority {0}'), [eventLink?.priority]);
