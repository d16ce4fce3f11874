import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import type { PanelHandler } from '../../panels/Panel';
import { getAwaitedCamera } from '../../stores/aggregators/liveCameras';
import { getServersFor } from '../../stores/aggregators/Server';
import PanelStore from '../../stores/PanelStore';

/** Whether some recorder has live cameras to pick from. */
export const canPickCamera = (): boolean => getServersFor('listCameras').length > 0;

/** Lets the user pick a camera for a panel. */
export function openCameraPicker(groupId: string, slot: number): void {
  PanelActions.setSelectedPanelSlot({ id: groupId, slot });
  ApplicationActions.changePage(PageTypes.cameras);
}

/** Answers a tap on an empty panel of the live page, unless taps mean something else there now. */
export const pickForEmptyPanel: PanelHandler = (groupId, slot, camera) => {
  const isWaiting = getAwaitedCamera(slot)?.state === 'loading';
  const isBusy =
    PanelStore.enableDnD() || PanelStore.getSelection(groupId, PanelSelectionTypes.search) !== undefined;
  if (!camera && !isWaiting && !isBusy && canPickCamera()) openCameraPicker(groupId, slot);
};
