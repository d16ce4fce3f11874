import * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import { getLinkSideKey, getLinkSideServer } from '../eventMonitoring/linkSides';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import ServerStore from '../ServerStore';
import SoftTriggerStore from '../SoftTriggerStore';
import TourStore from '../TourStore';
import ViewStore from '../ViewStore';
import { type Answer, lookUp, type Place } from './lookUp';

/* What the two sides of an event-monitoring link name: for the live page, the cards of events, and whatever replays them. */

const sourceTypes = KZWEB2.EventMonitorLinkSourceTypes;
const targetTypes = KZWEB2.EventMonitorLinkTargetTypes;

const CAMERA_SOURCES: readonly number[] = [
  sourceTypes.VideoMotion,
  sourceTypes.VideoLoss,
  sourceTypes.DisconnectVideo,
  sourceTypes.DisconnectDevice,
];

export const isCameraSource = ({ type }: KZWEB2.EventMonitorLinkSource): boolean =>
  CAMERA_SOURCES.includes(type);

/** What can trigger a link. */
type SourceItem =
  | KZWEB2.Camera
  | KZWEB2.Trigger
  | KZWEB2.SecurityIntegrationsDeviceSensor
  | KZWEB2.SecurityIntegrationsDevice;

/**
 * What triggers a link.
 *
 * @param id that of the item which has raised an event, since any item of a kind may trigger a link
 */
export function findSource(
  source: KZWEB2.EventMonitorLinkSource,
  id: ItemId = source.id,
): SourceItem | undefined {
  const server = getLinkSideServer(source);
  if (!server) return undefined;
  if (isCameraSource(source)) return CameraStore.getSourceCameraById(server, id);
  switch (source.type) {
    case sourceTypes.SoftTrigger:
      return SoftTriggerStore.getTriggerById(server, id);
    case sourceTypes.SecurityIntegration:
      return SecurityIntegrationsStore.getSensorById(server, id);
    case sourceTypes.SecurityIntegrationConnected:
      return SecurityIntegrationsStore.getAllDevices().find(
        (device) => device.server === server && `${device.id}` === `${id}`,
      );
    default:
      return undefined;
  }
}

/** What an event shows. Sounds and log entries show nothing. Of a view or a tour, the owner is the recorder that is meant. */
export type EventTarget =
  | { kind: 'view'; view: KZWEB2.View; ownerKey?: string }
  | { kind: 'tour'; tour: KZWEB2.Tour; id: string; ownerKey?: string }
  | { kind: 'camera'; camera: KZWEB2.Camera; preset?: string }
  | { kind: 'audio'; device: KZWEB2.AudioDevice };

/** What an event shows, as far as the recorders have listed it. */
export function findTarget(event: KZWEB2.EventMonitorLinkEvent): EventTarget | undefined {
  const { target } = event.eventLink ?? {};
  if (!target) return undefined;
  const path = [...target.folders, target.value].join('\n');
  const ownerKey = getLinkSideKey(target);
  switch (target.type) {
    case targetTypes.View: {
      const view = ViewStore.getView(path, ownerKey);
      return view && { kind: 'view', view, ownerKey };
    }
    case targetTypes.Tour: {
      const tour = TourStore.getTour(path, ownerKey);
      return tour && { kind: 'tour', tour, id: path, ownerKey };
    }
    case targetTypes.Video: {
      const camera = findTargetCamera(event);
      return camera && { kind: 'camera', camera };
    }
    case targetTypes.DigitalPreset: {
      const camera = isOwnItem(target) ? undefined : findTargetCamera(event); // another camera has other presets
      return camera && { kind: 'camera', camera, preset: target.extraId };
    }
    case targetTypes.Audio: {
      const place = locate(event);
      const device = place && AudioDeviceStore.getAudioDevice(place.server, place.id);
      return device && { kind: 'audio', device };
    }
    default:
      return undefined;
  }
}

/** The camera that an event shows, or of which it shows a preset. */
export function findTargetCamera(event: KZWEB2.EventMonitorLinkEvent): KZWEB2.Camera | undefined {
  const type = event.eventLink?.target?.type;
  const place = type === targetTypes.Video || type === targetTypes.DigitalPreset ? locate(event) : undefined;
  return place && CameraStore.getSourceCameraById(place.server, place.id);
}

/** A target without an id is the very camera that has raised the event. */
const isOwnItem = ({ value }: KZWEB2.EventMonitorLinkTarget): boolean => `${value}` === '';

/** Where the item lies that an event shows. */
function locate({
  eventLink,
  sourceId,
}: KZWEB2.EventMonitorLinkEvent): { server: KZWEB2.Server; id: ItemId } | undefined {
  const { source, target } = eventLink ?? {};
  if (!target) return undefined;
  const isOwn = isOwnItem(target);
  if (isOwn && !(source && isCameraSource(source))) return undefined; // a trigger's id would name some camera
  const server = getLinkSideServer(isOwn ? source : target);
  return server && { server, id: isOwn ? sourceId : target.value };
}

/**
 * What an event shows, or how far the recorders have come with it that may list it.
 *
 * @param since when it was needed first, by `steadyNow`
 */
export function lookForTarget(event: KZWEB2.EventMonitorLinkEvent, since: number): Answer<EventTarget> {
  const target = findTarget(event);
  if (target) return { kind: 'this', item: target };
  const place = getTargetPlace(event);
  if (place === 'unlisted') return { kind: 'awaited' };
  return place ? lookUp<EventTarget>(undefined, { since, ...place }) : { kind: 'none' };
}

/** In which list an event's target must be; nothing where no list can have it. */
function getTargetPlace({
  eventLink,
}: KZWEB2.EventMonitorLinkEvent): (Omit<Place, 'since'> & Partial<Place>) | 'unlisted' | undefined {
  const { source, target } = eventLink ?? {};
  // Each recorder tells only its own side of a link. What is known of that is kept up to date while a profile runs.
  if (!target || target.type === targetTypes.None)
    return { call: EventMonitoringActions.fetchProfiles, since: Number.NEGATIVE_INFINITY };
  if (target.type === targetTypes.Sound || target.type === targetTypes.Log) return undefined;
  const side = isOwnItem(target) ? source : target;
  const server = getLinkSideServer(side);
  if (!server && side && getLinkSideKey(side)) return 'unlisted'; // as without power: it may come back with all that it has
  switch (target.type) {
    case targetTypes.View:
    case targetTypes.Tour:
      // Its neighbours may have the same one.
      return {
        call: target.type === targetTypes.View ? ViewActions.fetchViews : TourActions.fetchTours,
        servers: server && ServerStore.getServersForService(server.service),
      };
    default:
      return (
        server && {
          call:
            target.type === targetTypes.Audio ? ServerActions.fetchAudioDevices : ServerActions.fetchCameras,
          servers: [server],
        }
      );
  }
}
