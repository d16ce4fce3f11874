/*
 * Draws the bar of the panel in focus from what the stores hold: the camera in the slot, the
 * user's rights to it and whether the pad is shown. `getFocusItems` decides from camera and rights
 * which buttons appear. Taps go out as actions, and the changed stores draw the bar again; the
 * same rights also go to `useStartingPad`.
 */
import type { ReactElement } from 'react';
import PanelActions from '../../actions/PanelActions';
import { Icons } from '../../common/icons/Icons';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { may, type Right } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import type { Camera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { Toolbar } from '../Toolbar';
import { CameraDetailsButton } from './CameraDetailsButton';
import { createViewButtons } from './createViewButtons';
import { FocusExitButton } from './FocusExitButton';
import styles from './FocusToolbar.module.css';
import { canRecallPresets, type FocusRights, getFocusItems } from './focusItems';
import { PtzPresetsButton } from './PtzPresetsButton';
import { MechanicalPtzButton } from './ptzModeButtons';
import { ShareFrameButton } from './ShareFrameButton';
import { setPad, useStartingPad } from './useStartingPad';
import { VideoPushButton } from './VideoPushButton';

/**
 * Group and slot only say where to look; the camera itself comes from the store and may change
 * while the bar is shown.
 */
type FocusToolbarProps = {
  groupId: string;
  /** The panel in focus. */
  slot: number;
  onBackTap: () => void;
};

/** The tool bar of the one panel that fills its group. */
export function FocusToolbar({ groupId, slot, onBackTap }: FocusToolbarProps) {
  // One selector reads everything, so that the camera and the rights to it stem from the same
  // state.
  const { shown, isPadShown, isKnown, rights, hasMenuIcon } = useStores(() => {
    const inSlot = PanelStore.getCameraForSlot(groupId, slot);
    return {
      shown: inSlot,
      isPadShown: PanelStore.getDisplay(groupId).ptz,
      ...getRights(inSlot?.camera),
      hasMenuIcon:
        groupId === PanelGroupTypes.live && PanelStore.isScrollView() && ApplicationStore.isLandscape(),
    };
  });
  // Runs without a camera too, as hooks must not depend on conditions; all rights are false then.
  useStartingPad(groupId, slot, rights);

  const getItems = (panel: LiveCamera): ReactElement[] => {
    const { camera: inFocus } = panel;
    // Flips the state of the last drawing, which is what the user saw when tapping.
    const togglePad = () => {
      PanelActions.setPanelRoi({ id: groupId, slot });
      setPad(groupId, !isPadShown);
    };
    // Keyed by the names that `getFocusItems` returns. Each `key` must be unique in the bar, which
    // measures its items again when the list of keys changes.
    const items = {
      ptz: <MechanicalPtzButton key="ptz" active={isPadShown} className={styles.new} onTap={togglePad} />,
      ...createViewButtons(groupId, panel),
      ptzPresets: (
        <PtzPresetsButton
          key="ptz-presets"
          groupId={groupId}
          disabled={!canRecallPresets(inFocus, rights, isPadShown)}
          className={styles.new}
        />
      ),
      shareFrame: <ShareFrameButton key="share-frame" groupId={groupId} slot={slot} />,
      videoPush: <VideoPushButton key="video-push" camera={inFocus} />,
      cameraDetails: <CameraDetailsButton key="camera-details" camera={inFocus} />,
    };
    // The order in the bar is that of `getFocusItems`, not that of the object above.
    return getFocusItems(inFocus, rights).map((item) => items[item]);
  };

  // With an empty slot or a recorder that is no longer known, only the way back remains.
  return (
    <Toolbar
      focus
      left={[
        <FocusExitButton
          key="back"
          icon={hasMenuIcon ? Icons.contextMenu : undefined}
          className={styles.new}
          onTap={onBackTap}
        />,
      ]}
      right={shown && isKnown ? getItems(shown) : undefined}
    />
  );
}

/** @returns also whether the camera's recorder is still known */
function getRights(camera?: Camera): { isKnown: boolean; rights: FocusRights } {
  // Without a camera nothing is allowed, and `may` is not asked.
  const isAllowed = (right: Right) => camera !== undefined && may(right, camera);
  return {
    isKnown: camera !== undefined && ServerStore.getServerByKey(camera.serverKey) !== undefined,
    rights: { steer: isAllowed('steer'), saveImage: isAllowed('saveLive'), push: isAllowed('push') },
  };
}
