import { partition } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { PageTypes } from '../libs/PageTypes';
import { LARGEST_LAYOUT, LayoutTypes } from '../libs/video/LayoutTypes';
import { MaxPanelsByPlatform } from '../libs/video/MaxPanelsByPlatform';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../libs/video/VideoUtils';
import { getPageableCameras } from '../stores/aggregators/liveCameras';
import { may } from '../stores/aggregators/may';
import { getClientViewData, getViewData } from '../stores/aggregators/View';
import { createViewReducedSnackbar } from '../stores/application/messages';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import { isStillExpected } from '../stores/panel/waitingView';
import ServerStore from '../stores/ServerStore';
import { AudioDevice } from '../types/AudioDevice';
import { type Camera, recorderCameraOf } from '../types/Camera';
import type { ClientView } from '../types/ClientView';
import type { GroupItemReference } from '../types/Group';
import { type GroupItem, isGroupCamera } from '../types/GroupItem';
import { GroupItemTypes } from '../types/GroupTypes';
import type { LiveCamera } from '../types/LiveCamera';
import { itemIdFromKey, serverKeyFromCameraKey } from '../types/StoreUtils';
import { clearTheWay } from './clearTheWay';
import { permits } from './permits';
import { restoreOwnView } from './restoreOwnView';

const { live } = PanelGroupTypes;

/**
 * Opens the live page on what the user has just picked. Everybody who puts something there for them goes this way: what
 * was in focus or on tour gives way, or they would see that instead. So does an event, since the choice is one for the
 * user's own view. That takes the place of whatever passes there, unless they have chosen one of its panels.
 *
 * @param arrange puts it on the panels of that view; gets the panel that was in focus there
 */
export function showOnLive(arrange: (focus: Focus) => void): void {
  showInPassing((focus) => {
    const isCovered = PanelStore.getOwnLiveId() !== live;
    if (!isCovered || PanelStore.getSelectedPanelSlot(live) !== undefined) return arrange(focus);
    PanelActions.restoreArrangement();
    arrange(undefined); // what was in focus has gone with the rest
  });
}

/**
 * Opens the live page on something that leaves the user's arrangement as it is, or changes only what is there now, be it that or
 * something else.
 */
export function showInPassing(show: (focus: Focus) => void): void {
  openLive((focus) => {
    TourActions.removeTour(live);
    show(focus);
  });
}

type Focus = ReturnType<typeof PanelStore.getFocusCamera>;

function openLive(arrange: (focus: Focus) => void): void {
  if (PanelStore.isLiveAside()) restoreOwnView();
  const focus = PanelStore.getFocusCamera(live);
  clearTheWay(live);
  arrange(focus);
  ApplicationActions.changePage(PageTypes.live);
}

/** Opens the live page on a view of the recorders. */
export function showViewOnLive(view: KZWEB2.View): void {
  showOnLive(() => {
    PanelActions.clearPanelGroup(live);
    PanelActions.setView(getViewData(live, view));
  });
}

/** Opens the live page on a view of this device. */
export function showClientViewOnLive(view: ClientView): void {
  showOnLive(() => {
    PanelActions.clearPanelGroup(live);
    PanelActions.setClientView(getClientViewData(live, view));
  });
}

/**
 * Opens the live page on a view that the user has just saved. They have asked for nothing else to end: a tour goes on there
 * with its next step, and so does what they hear, and to whom they talk.
 */
export function showSavedViewOnLive(view: ClientView): void {
  openLive(() => PanelActions.setClientView(getClientViewData(live, view)));
}

/**
 * Opens the live page on what a group holds, in the layout that is there. One without room for the cameras gives way to another, and so
 * does the scroll view. Without an audio device, the sound stays as it is, and without a camera, so do the panels.
 *
 * @param items what is known of the group, in the order in which it is to be shown
 * @param references all that the group names: cameras that aren't known keep a place behind the others
 */
export function showGroupOnLive(
  items: readonly GroupItem[],
  references: readonly GroupItemReference[] = [],
): void {
  const audioDevice = items.find((item) => item instanceof AudioDevice);
  const cameras = items.filter(isGroupCamera).filter((camera) => !recorderCameraOf(camera)?.disabled);
  const missing = references.filter(isMissingCamera);
  if (audioDevice?.enabled()) connectAudio(audioDevice);
  if (cameras.length + missing.length > 0) showOnLive(() => placeCameras(cameras, missing));
  else ApplicationActions.changePage(PageTypes.live);
}

function placeCameras(cameras: readonly Camera[], references: readonly GroupItemReference[]): void {
  const max = MaxPanelsByPlatform[DeviceUtils.getPlatform()];
  const shown = cameras.slice(0, max);
  if (shown.length < cameras.length) ApplicationActions.setSnackbar(createViewReducedSnackbar());
  const [late, gone] = partition(references, isLate);
  const missing = [...late, ...gone].map(({ key }, place) => ({
    index: shown.length + place,
    serverKey: serverKeyFromCameraKey(key),
    item: itemIdFromKey(key),
    type: KZWEB2.ViewSlotItemTypes.camera,
  }));
  const count = Math.min(max, shown.length + late.length);
  if (PanelStore.isScrollView() || count > PanelStore.getLayout(live).length) {
    PanelActions.setLayout({ id: live, layout: getLayoutForNumCameras(count) ?? LARGEST_LAYOUT });
  }
  PanelActions.setCameras({ id: live, cameras: shown.map((camera, slot) => ({ camera, slot })), missing });
}

const isMissingCamera = ({ key, type }: GroupItemReference) =>
  type === GroupItemTypes.camera &&
  !CameraStore.getSourceCameraByKey(key) &&
  isStillExpected(serverKeyFromCameraKey(key));

/** Where its recorder has listed others, the user may not see it, or it is gone: nobody needs smaller pictures for that. */
const isLate = ({ key }: GroupItemReference) => {
  const server = ServerStore.getServerByKey(serverKeyFromCameraKey(key));
  return !server || CameraStore.getSourceCameras(server).length === 0;
};

/**
 * Makes the live page ready for a camera that the user has picked, and returns its slot: the selected one, if there is any. A
 * page that fills itself does so now, since it won't once they have chosen: whoever picks before they have been there would
 * see their camera beside empty panels.
 */
export function makeRoomOnLive(camera: Camera): number {
  if (PanelStore.isScrollView()) PanelActions.setLayout({ id: live, layout: LayoutTypes[0] });
  const slot = PanelStore.getSelectedPanelSlot(live) ?? PanelStore.findSlot(live, camera);
  const cameras = getPageableCameras().filter(({ key }) => key !== camera.key);
  PanelActions.fillPanels({ id: live, cameras, keptFree: slot });
  return slot;
}

/** Opens the live page on a camera: in the selected panel, or else in one that the page finds. */
export function showCameraOnLive(camera: Camera): void {
  if (!permits('watch', [camera])) return;
  showOnLive(() => {
    const slot = makeRoomOnLive(camera);
    PanelActions.setCamera({ id: live, camera, slot });
  });
}

/** Opens the live page on one camera in a single panel, until the user goes back to their own arrangement. */
export function showCameraAlone(camera: Camera): void {
  if (!permits('watch', [camera])) return;
  visitOnLive(LayoutTypes[0], [{ camera, slot: 0 }]);
}

/** The same for cameras that belong together elsewhere, as there. */
export function visitOnLive(layout: KZWEB2.Layout, cameras: readonly LiveCamera[]): void {
  showInPassing(() => PanelActions.setCameras({ id: live, layout, cameras, passing: 'visit' }));
}

/** Opens the live page with the sound of an audio device. A tour goes on beside it. */
export function showAudioDeviceOnLive(audioDevice: AudioDevice): void {
  connectAudio(audioDevice);
  ApplicationActions.changePage(PageTypes.live);
}

/** Has the live page talk to a device if the user can, or else listen to it. */
function connectAudio({ source }: AudioDevice): void {
  const change = { id: live, audioDevice: source };
  if (may('talk', source)) PanelActions.setAudioOutput(change);
  else if (source.supportsInput) PanelActions.setAudioInput(change);
}
