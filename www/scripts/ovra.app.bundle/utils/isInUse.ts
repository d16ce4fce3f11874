import { type PageType, PageTypes } from '../libs/PageTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { findTalkPartner } from '../stores/aggregators/findTalkPartner';
import HostDeviceStore from '../stores/HostDeviceStore';
import PanelStore from '../stores/PanelStore';

/** What is picked on these pages changes the panels as they are, or stands there since it belongs with what they show. */
const PICKERS: readonly PageType[] = [
  PageTypes.cameras,
  PageTypes.layouts,
  PageTypes.audioDevices,
  PageTypes.doors,
  PageTypes.partitions,
  PageTypes.searchCameras,
  PageTypes.searchAudioDevices,
  PageTypes.editViewCameraSelect,
  PageTypes.editViewAudioSelect,
];

/** Whether the user is choosing something from what a group shows. */
export const isChoosing = (groupId: string): boolean =>
  ApplicationStore.getContextMenuDisplay() ||
  PanelStore.enableDnD() ||
  PanelStore.getSelections(groupId).length > 0 ||
  PICKERS.includes(ApplicationStore.getCurrentPageInfo().pageId);

/**
 * Whether what a group shows must not become something else by itself. In focus, where cameras are steered and doors opened, and
 * while the user talks, a tour counts on. Its next step waits for the end of that, as does the end of an event. What an event shows
 * also stays while the user waits for an answer.
 */
export const isInUse = (groupId: string): boolean =>
  PanelStore.getFocusCamera(groupId) !== undefined ||
  HostDeviceStore.getAudioCaptureActive() ||
  (groupId === PanelGroupTypes.live && PanelStore.isLiveAside() && findTalkPartner(groupId) !== undefined) ||
  isChoosing(groupId);
