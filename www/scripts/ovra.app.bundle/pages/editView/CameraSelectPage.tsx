/*
 * Lists the cameras and puts the one that is tapped into the selected panel of the edited view,
 * then goes back to the edit page. Cameras already in the view are marked as selected. The fixed
 * item empties the selected panel instead, and both ways work on the slot that PanelStore has as
 * selected.
 */
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { ListItem } from '../../common/list/ListItem';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { PageTypes } from '../../libs/PageTypes';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { CamerasList } from '../../lists/cameras/CamerasList';
import { CAMERAS_PAGE_LIST } from '../../lists/cameras/cameraRows';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import type { Camera } from '../../types/Camera';
import styles from './CameraSelectPage.module.css';

const id = PanelGroupTypes.editView;
/**
 * Kept outside the component so that each render passes the same array, not a new one that would
 * look like a change.
 */
const TYPES = [KZWEB2.Camera];

/** Lets the user choose the camera for the selected panel of the edited view. */
export function CameraSelectPage() {
  const shown = useStores(() => PanelStore.getCamerasArray(id));
  return (
    <Page pageName="cameraSelect-page" header={<CameraSelectToolbar />}>
      <CamerasList
        id={CAMERAS_PAGE_LIST}
        types={TYPES}
        selectedItems={shown}
        onItemTap={take}
        fixedItem={<RemoveCameraItem />}
      />
    </Page>
  );
}

const CameraSelectToolbar = () => (
  <Toolbar title={KZ._('Select Camera')} left={[<BackButton key="back" />]} />
);

/** Empties the selected panel, if there is anything in it. */
function RemoveCameraItem() {
  const slot = useStores(() => PanelStore.getSelectedPanelSlot(id));
  const isFilled = useStores(() => slot !== undefined && PanelStore.isSlotTaken(id, slot));
  // Compared with undefined because slot 0 is a valid one. Slots count from 0 but are shown from
  // 1, so slot 0 reads as slot 1 in the label.
  if (slot === undefined || !isFilled) return null;
  const remove = () => {
    PanelActions.deleteCamera({ id, slot });
    leave();
  };
  return (
    <ListItem
      className={styles.remove}
      lines={[formatString(KZ._('Remove camera from slot {0}'), [slot + 1])]}
      onTap={remove}
    />
  );
}

function take(picked: Camera, isDisabled: boolean): void {
  // A tap on a disabled camera, or on one without video, does nothing and leaves the page open.
  if (isDisabled || !CameraStore.hasVideo(picked)) return;
  const camera = CameraStore.getCameraByKey(picked.key);
  // The slot is read at the time of the tap, so it is the one selected then.
  PanelActions.setCamera({ id, camera, slot: PanelStore.getSelectedPanelSlot(id) });
  leave();
}

const leave = () => ApplicationActions.changePage(PageTypes.editView);
