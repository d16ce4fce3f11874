import * as KZWEB2 from '../../../api-v2';
import { getViewLayout } from '../../libs/video/PanelGroupUtils';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import type { ClientView, ClientViewItem, ItemReference, StoredDigitalPtz } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ClientViewData } from '../../types/ViewData';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import ServerStore from '../ServerStore';
import SettingsStore from '../SettingsStore';

/**
 * What `setClientView` takes: a view of this device, with its cameras and its microphone as far as they are known.
 *
 * @param id the panel group
 */
export function getClientViewData(id: string, view: ClientView): ClientViewData {
  return {
    id,
    view,
    layout: getViewLayout({ name: view.name, layout: view.size }),
    cameras: view.items.flatMap((item) => findCamera(item) ?? []),
    audio: view.audio?.input && findAudioDevice(view.audio.input),
    quality: SettingsStore.getImageQuality(),
  };
}

function findCamera({ serverKey, item, index, digitalPtz }: ClientViewItem): LiveCamera | undefined {
  const server = ServerStore.getServerByKey(serverKey);
  const source = server && CameraStore.getSourceCameraById(server, item);
  return source && { camera: new Camera(source), slot: index, ...(digitalPtz && toZoom(digitalPtz)) };
}

function findAudioDevice({ serverKey, item }: ItemReference): AudioDevice | undefined {
  const server = ServerStore.getServerByKey(serverKey);
  const source = server && AudioDeviceStore.getAudioDevice(server, item);
  return source && new AudioDevice(source);
}

function toZoom({ type: digitalPtzType, top, left, width, height }: StoredDigitalPtz): Partial<LiveCamera> {
  if (top === undefined || left === undefined || width === undefined || height === undefined) {
    return { digitalPtzType };
  }
  const rectangle = { top, left, width, height };
  const isRegion = digitalPtzType === KZWEB2.digitalPtzTypes.normal;
  return isRegion ? { digitalPtzType, roi: rectangle } : { digitalPtzType, digitalPtzRect: rectangle };
}
