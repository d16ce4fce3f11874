/*
 * Puts together the tool bar from what the stores say about one slot. Camera, rights and search id
 * are read in one subscription; the rights go to the pad and decide on the share button, while the
 * types that the camera offers decide on the view buttons. With an empty slot, only the exit
 * button on the left remains.
 */
import { CameraDetailsButton } from '../../../header/focus/CameraDetailsButton';
import { createViewButtons } from '../../../header/focus/createViewButtons';
import { FocusExitButton } from '../../../header/focus/FocusExitButton';
import styles from '../../../header/focus/FocusToolbar.module.css';
import { PtzPresetsButton } from '../../../header/focus/PtzPresetsButton';
import { ShareFrameButton } from '../../../header/focus/ShareFrameButton';
import { useStartingPad } from '../../../header/focus/useStartingPad';
import { Toolbar } from '../../../header/Toolbar';
import { useStores } from '../../../libs/useStores';
import { hasDigitalPtzType } from '../../../libs/video/CameraUtils';
import { may } from '../../../stores/aggregators/may';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';
import type { LiveCamera } from '../../../types/LiveCamera';
import { digitalPtzTypes, ptzTypes } from '../../../types/PtzTypes';

type SearchFocusToolbarProps = {
  groupId: string;
  /** The panel in focus. */
  slot: number;
  onBackTap: () => void;
};

/** The tool bar of a search for the panel in focus. Mechanical cameras can't be turned in the past. */
export function SearchFocusToolbar({ groupId, slot, onBackTap }: SearchFocusToolbarProps) {
  const { shown, rights, searchId } = useStores(() => {
    const inSlot = PanelStore.getCameraForSlot(groupId, slot);
    return {
      shown: inSlot,
      rights: {
        steer: inSlot !== undefined && may('steer', inSlot.camera),
        saveImage: inSlot !== undefined && may('saveRecorded', inSlot.camera),
        push: false,
      },
      searchId: SearchStore.getNvrSearchId() ?? undefined,
    };
  });
  // Hooks must run on each render, so this is called for an empty slot too; `steer` and
  // `saveImage` are false then.
  useStartingPad(groupId, slot, rights);

  // The order here is the order in the bar. A condition that isn't met leaves `false` in the list,
  // which the filter takes out. A camera that offers `dewarp` and `panorama` but not `dualView`,
  // without the right to save, begins with those two buttons; the one for its details is always
  // last.
  const getItems = (panel: LiveCamera) => {
    const { camera: inFocus } = panel;
    const { dewarp, panorama, dualView } = digitalPtzTypes;
    const offered = inFocus.getDigitalPtzTypes();
    // Makes the buttons for all views at once; the lines below pick those that the camera offers.
    const views = createViewButtons(groupId, panel, searchId);
    return [
      rights.saveImage && <ShareFrameButton key="search-focus-share-frame" groupId={groupId} slot={slot} />,
      offered.includes(dewarp) && views.dewarp,
      offered.includes(panorama) && views.panorama,
      offered.includes(dualView) && views.dualView,
      hasDigitalPtzType(inFocus) && (
        <PtzPresetsButton
          key="search-focus-ptz-presets"
          groupId={groupId}
          disabled={inFocus.getPtzType() !== ptzTypes.digital}
          className={styles.new}
        />
      ),
      <CameraDetailsButton key="search-focus-camera-settings" camera={inFocus} />,
    ].filter((item) => item !== false);
  };

  return (
    <Toolbar
      focus
      left={[<FocusExitButton key="focus-back" className={styles.new} onTap={onBackTap} />]}
      right={shown && getItems(shown)}
    />
  );
}
