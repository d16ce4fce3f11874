/*
 * Gathers from the stores what a panel group needs to show a view. For a view of the recorders the
 * stores match the items themselves; for one of this device each stored reference is resolved
 * here, from server key to server and from there to the camera or microphone. A lookup that fails
 * gives undefined, and the item is left out rather than reported. The result holds what the stores
 * know at the time of the call, so it has to be fetched again once they know more.
 */
import * as KZWEB2 from '../../../api-v2';
import { getClientViewLayout, getViewLayout } from '../../libs/video/PanelGroupUtils';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import type { ClientView, ClientViewItem, ItemReference, StoredDigitalPtz } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ClientViewData, ViewData } from '../../types/ViewData';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import ServerStore from '../ServerStore';
import SettingsStore from '../SettingsStore';
import ViewStore from '../ViewStore';

/**
 * What `setView` takes: a view of the recorders, with its cameras and its microphone as far as they are known.
 *
 * @param id the panel group
 */
export function getViewData(id: string, view: KZWEB2.View): ViewData {
  const content = { id, view, layout: getViewLayout(view) };
  // A view without items ends here, so its result has no audio, quality, service, history name or
  // owner keys.
  if (view.items.length === 0) return { ...content, cameras: [] };
  const audio = AudioDeviceStore.getAudioForView(view);
  // The service is that of the first item with a server, even if its camera is not known.
  return {
    ...content,
    cameras: CameraStore.getCamerasForView(view),
    audio: audio && new AudioDevice(audio),
    quality: SettingsStore.getImageQuality(),
    service: view.items.find(({ serverInstance }) => serverInstance)?.serverInstance?.service,
    historyName: ViewStore.generateHistoryName(view),
    ownerKeys: ViewStore.getTree().getOwnerKeys(view),
  };
}

/**
 * What `setClientView` takes: a view of this device, with its cameras and its microphone as far as they are known.
 *
 * @param id the panel group
 */
export function getClientViewData(id: string, view: ClientView): ClientViewData {
  // Cameras that aren't found are dropped without moving the others, as each carries its own slot.
  // Of the stored audio only the input is used.
  return {
    id,
    view,
    layout: getClientViewLayout(view),
    cameras: view.items.flatMap((item) => findCamera(item) ?? []),
    audio: view.audio?.input && findAudioDevice(view.audio.input),
    quality: SettingsStore.getImageQuality(),
  };
}

/**
 * Gives undefined if the server key or the camera is unknown. Otherwise the stored zoom is spread
 * over the result, as `roi` or `digitalPtzView`, or as nothing if it can't be used.
 */
export function findCamera({ serverKey, item, index, digitalPtz }: ClientViewItem): LiveCamera | undefined {
  const server = ServerStore.getServerByKey(serverKey);
  const source = server && CameraStore.getSourceCameraById(server, item);
  return source && { camera: new Camera(source), slot: index, ...(digitalPtz && toZoom(digitalPtz, source)) };
}

export function findAudioDevice({ serverKey, item }: ItemReference): AudioDevice | undefined {
  const server = ServerStore.getServerByKey(serverKey);
  const source = server && AudioDeviceStore.getAudioDevice(server, item);
  return source && new AudioDevice(source);
}

/**
 * Translates a stored zoom by its type: "normal" becomes a region of the picture, any other type a
 * `DigitalPtzView` that starts from a preset, a rectangle or nothing.
 */
function toZoom(stored: StoredDigitalPtz, { resolution }: KZWEB2.Camera): Partial<LiveCamera> {
  const { type, top, left, width, height, preset, panelShape = 0, pictureShape = 0 } = stored;
  const { normal, dewarp } = KZWEB2.digitalPtzTypes;
  // Compared with undefined because 0 is a valid edge: a region in the top left corner has top 0
  // and left 0.
  const isWhole = top !== undefined && left !== undefined && width !== undefined && height !== undefined;
  if (type === normal) {
    if (!isWhole) return {};
    const roi = { top, left, width, height };
    // Both shapes default to 0, which counts as unknown; `chosenRoi` is given only if both are
    // above that.
    const areShapesKnown = panelShape > 0 && pictureShape > 0;
    return areShapesKnown ? { roi, chosenRoi: { ...roi, panelShape, pictureShape } } : { roi };
  }
  // A rectangle without area can't be a start, and for "dewarp" a stored one is ignored.
  const isPart = isWhole && width > 0 && height > 0 && type !== dewarp;
  // The camera may have another resolution by now.
  const across = scaler(stored.pictureWidth, resolution?.width);
  const down = scaler(stored.pictureHeight, resolution?.height);
  // Each axis has its own factor. With a stored width of 1000 and a present one of 2000, a left of
  // 150 becomes 300, whatever the height does.
  const rectangle =
    isPart && new KZWEB2.DigitalPtzRectangle(across(left), down(top), across(width), down(height));
  // A preset wins over a rectangle. Without either, `start` is false or undefined, and the next
  // line makes both undefined.
  const start = preset === undefined ? rectangle && { rectangle } : { presetId: preset };
  return { digitalPtzView: new KZWEB2.DigitalPtzView(type, start || undefined) };
}

/** Leaves a length as it is where either size is unknown. */
const scaler =
  (before = 0, now = 0) =>
  (length: number) =>
    before > 0 && now > 0 ? Math.round((length * now) / before) : length;
