import { useEffect, useEffectEvent } from 'react';
import PanelActions from '../../actions/PanelActions';
import { isMechanicalPtz } from '../../libs/video/CameraUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import { getListedKey, withoutView } from '../../types/Camera';
import { type FocusRights, startsWithPad } from './focusItems';

/** Shows or hides the pad. That waits for what is going on: a mode may change while a page is being drawn. */
export const setPad = (groupId: string, isShown: boolean) =>
  PanelActions.setDisplay.defer({
    id: groupId,
    display: { ...PanelStore.getDisplay(groupId), ptz: isShown },
  });

/** Brings the pad along with the focus on a camera that can be steered, and takes it away with the focus. */
export function useStartingPad(groupId: string, slot: number, rights: FocusRights): void {
  const shown = PanelStore.getCameraForSlot(groupId, slot);
  // A digital-PTZ view comes and goes with a pad of its own, while the device stays the same.
  const deviceKey = shown && getListedKey(shown.camera);
  const begin = useEffectEvent(() => {
    if (!shown || !startsWithPad(shown.camera, rights, shown.roi)) return;
    // Nobody has asked to turn a camera that comes back, nor can turn one in the past: the pad would only take the place of
    // pinching. A digital-PTZ view has no other control.
    const isUnasked =
      groupId === PanelGroupTypes.search || PanelStore.getFocusCamera(groupId)?.hasComeBack === true;
    if (!isUnasked || !isMechanicalPtz(shown.camera)) setPad(groupId, true);
  });
  // Looking around in a view takes no right, so that of the device itself tells whether it has changed.
  const canTurn = shown !== undefined && may('steer', withoutView(shown.camera));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another device, or another right, begins anew.
  useEffect(() => {
    begin();
    return () => setPad(groupId, false);
  }, [groupId, deviceKey, canTurn]);
}
