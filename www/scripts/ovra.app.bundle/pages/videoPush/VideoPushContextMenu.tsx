/*
 * Draws the menu for the selected panel of the videoPush group. The page stores the slot and
 * switches the menu's display flag on; this component reads both from the stores and hands the
 * slot or the group to the items. Each item gets a way to dismiss the menu, and the two handlers
 * here also call it themselves.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import { ContextMenuItem } from '../../common/components/ContextMenuItem';
import { CameraDetailsItem } from '../../contextmenu/CameraDetailsItem';
import { CancelItem } from '../../contextmenu/CancelItem';
import { ClearAllPanelsItem } from '../../contextmenu/ClearAllPanelsItem';
import { ClearAudioInputItem } from '../../contextmenu/ClearAudioInputItem';
import { ClearAudioOutputItem } from '../../contextmenu/ClearAudioOutputItem';
import { ClearPanelItem } from '../../contextmenu/ClearPanelItem';
import { ContextMenu } from '../../contextmenu/ContextMenu';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';

const { videoPush } = PanelGroupTypes;

type VideoPushContextMenuProps = { onDismiss: () => void };

/** What can be done with the panel that was held. */
export function VideoPushContextMenu({ onDismiss }: VideoPushContextMenuProps) {
  const { display, slot, camera } = useStores(() => {
    // Slot 0 stands in while no slot is selected, so the items below have a number to work with in
    // any case. An empty slot gives no camera: the title is then the general one and the details
    // item is left out.
    const slot = PanelStore.getSelectedPanelSlot(videoPush) ?? 0;
    return {
      display: ApplicationStore.getContextMenuDisplay(),
      slot,
      camera: PanelStore.getCameraForSlot(videoPush, slot)?.camera,
    };
  });
  // Tour and cameras go before the page does, so whoever opens it again finds neither. The menu is
  // dismissed here too, since its flag lives in a store and would not end with this component.
  const leave = () => {
    TourActions.removeTour(videoPush); // it would fill the panels again
    PanelActions.setCameras({ id: videoPush, cameras: [] });
    onDismiss();
    ApplicationActions.changePage(PageTypes.live);
  };
  const fillScreen = () => {
    UiStateActions.setFullScreen(true);
    onDismiss();
  };
  return (
    <ContextMenu display={display} title={camera?.name ?? KZ._('Camera Actions')} onDismiss={onDismiss}>
      <ContextMenuItem content={KZ._('Leave VideoPush')} onTap={leave} />
      {camera && <CameraDetailsItem camera={camera} onTap={onDismiss} />}
      <ContextMenuItem content={KZ._('Full Screen')} onTap={fillScreen} />
      <ClearPanelItem groupId={videoPush} slot={slot} onTap={onDismiss} />
      <ClearAudioInputItem groupId={videoPush} onTap={onDismiss} />
      <ClearAudioOutputItem groupId={videoPush} onTap={onDismiss} />
      <ClearAllPanelsItem groupId={videoPush} onTap={onDismiss} />
      <CancelItem onTap={onDismiss} />
    </ContextMenu>
  );
}
