/*
 * Renders the menu of a live panel from what the stores say. The panel is not handed in: it is the
 * selected slot of the live group, so the slot has to be set before the menu is shown. Rows for
 * one panel get this slot or its camera, the others at most the group, and each gets `onDismiss`
 * for its tap.
 */
import { CameraDetailsItem } from '../../contextmenu/CameraDetailsItem';
import { CancelItem } from '../../contextmenu/CancelItem';
import { ClearAllPanelsItem } from '../../contextmenu/ClearAllPanelsItem';
import { ClearAudioInputItem } from '../../contextmenu/ClearAudioInputItem';
import { ClearAudioOutputItem } from '../../contextmenu/ClearAudioOutputItem';
import { ClearPanelItem } from '../../contextmenu/ClearPanelItem';
import { ContextMenu } from '../../contextmenu/ContextMenu';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { SearchItem } from './SearchItem';
import { SelectCamerasItem } from './SelectCamerasItem';

const { live } = PanelGroupTypes;

type LiveContextMenuProps = { isScrollView: boolean; onDismiss: () => void };

/** What can be done with the panel that was held. */
export function LiveContextMenu({ isScrollView, onDismiss }: LiveContextMenuProps) {
  // With nothing selected, panel 0 stands in. `??` leaves a slot 0 that was really selected as it
  // is.
  const { display, slot, camera } = useStores(() => {
    const slot = PanelStore.getSelectedPanelSlot(live) ?? 0;
    return {
      display: ApplicationStore.getContextMenuDisplay(),
      slot,
      camera: PanelStore.getCameraForSlot(live, slot)?.camera,
    };
  });
  // A panel without a camera gets the general title and loses the rows for search and details. In
  // the scroll view no rows are handed over at all, just the title.
  return (
    <ContextMenu display={display} title={camera?.name ?? KZ._('Camera Actions')} onDismiss={onDismiss}>
      {!isScrollView && (
        <>
          {camera && <SearchItem camera={camera} onTap={onDismiss} />}
          <SelectCamerasItem groupId={live} slot={slot} onTap={onDismiss} />
          {camera && <CameraDetailsItem camera={camera} onTap={onDismiss} />}
          <ClearPanelItem groupId={live} slot={slot} onTap={onDismiss} />
          <ClearAudioInputItem groupId={live} onTap={onDismiss} />
          <ClearAudioOutputItem groupId={live} onTap={onDismiss} />
          <ClearAllPanelsItem groupId={live} onTap={onDismiss} />
          <CancelItem onTap={onDismiss} />
        </>
      )}
    </ContextMenu>
  );
}
