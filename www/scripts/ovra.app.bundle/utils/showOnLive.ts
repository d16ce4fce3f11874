import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { PageTypes } from '../libs/PageTypes';
import { LARGEST_LAYOUT, LayoutTypes } from '../libs/video/LayoutTypes';
import { MaxPanelsByPlatform } from '../libs/video/MaxPanelsByPlatform';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../libs/video/VideoUtils';
import { getClientViewData, getViewData } from '../stores/aggregators/View';
import PanelStore from '../stores/PanelStore';
import { AudioDevice } from '../types/AudioDevice';
import { type Camera, recorderCameraOf } from '../types/Camera';
import type { ClientView } from '../types/ClientView';
import { type GroupItem, isGroupCamera } from '../types/GroupItem';

/* What the user picks in a list takes the place of all that the live page shows, a tour included. */

const { live } = PanelGroupTypes;

/** Opens the live page on a view of the recorders. */
export function showViewOnLive(view: KZWEB2.View): void {
  TourActions.removeTour(live);
  PanelActions.clearPanelGroup(live);
  PanelActions.setView(getViewData(live, view));
  ApplicationActions.changePage(PageTypes.live);
}

/** Opens the live page on a view of this device. */
export function showClientViewOnLive(view: ClientView): void {
  TourActions.removeTour(live);
  PanelActions.clearPanelGroup(live);
  PanelActions.setClientView(getClientViewData(live, view));
  ApplicationActions.changePage(PageTypes.live);
}

/**
 * Opens the live page on what a group holds, in the layout that is there. Only the scroll view gives way to a layout with
 * room for the cameras. Without an audio device, the sound stays as it is.
 */
export function showGroupOnLive(items: readonly GroupItem[]): void {
  TourActions.removeTour(live);
  const audioDevice = items.find((item) => item instanceof AudioDevice);
  if (audioDevice?.enabled()) connectAudio(audioDevice);
  const cameras = items.filter(isGroupCamera).filter((camera) => !recorderCameraOf(camera)?.disabled);
  const isScrollView = PanelStore.isScrollView();
  const shown = isScrollView ? cameras.slice(0, MaxPanelsByPlatform[DeviceUtils.getPlatform()]) : cameras;
  if (isScrollView) {
    const layout = getLayoutForNumCameras(shown.length) ?? LARGEST_LAYOUT;
    PanelActions.setLayout({ id: live, layout });
  }
  PanelActions.setCameras({ id: live, cameras: shown.map((camera, slot) => ({ camera, slot })) });
  ApplicationActions.changePage(PageTypes.live);
}

/** Opens the live page on a camera, in a panel that the page itself finds. */
export function showCameraOnLive(camera: Camera): void {
  TourActions.removeTour(live);
  if (PanelStore.isScrollView()) PanelActions.setLayout({ id: live, layout: LayoutTypes[0] });
  PanelActions.setCamera({ id: live, camera });
  ApplicationActions.changePage(PageTypes.live);
}

/** Opens the live page with the sound of an audio device. A tour goes on beside it. */
export function showAudioDeviceOnLive(audioDevice: AudioDevice): void {
  connectAudio(audioDevice);
  ApplicationActions.changePage(PageTypes.live);
}

/** Has the live page talk to a device if it can be talked to, or else listen to it. */
function connectAudio(device: AudioDevice): void {
  const change = { id: live, audioDevice: device.source };
  if (device.supportsOutput()) PanelActions.setAudioOutput(change);
  else if (device.supportsInput()) PanelActions.setAudioInput(change);
}
