import { wasByHand } from '@brinmoor/presses';
import { type RefObject, useEffect, useState } from 'react';
import PanelActions from '../../../actions/PanelActions';
import { UxConstants } from '../../../libs/UxConstants';
import { GestureEvent } from '../../gestures/GestureEvent';

/**
 * Whether the tool bar lies over the picture of the focused camera. A tap on the picture brings it and takes it away. It goes
 * by itself after a while, and what belongs to the camera comes and goes with it.
 * @param isOverPicture whether there is such a camera: the next one starts without the bar of the last
 */
export function useFocusMenuBar(picture: RefObject<HTMLElement | null>, isOverPicture: boolean): boolean {
  const [isShown, setIsShown] = useState(false);
  if (isShown && !isOverPicture) setIsShown(false);
  useEffect(() => {
    PanelActions.setShowAssociationBar.defer(isShown);
    if (!isShown || !wasByHand()) return; // a screen reader may take long to go through it
    const timer = setTimeout(() => setIsShown(false), UxConstants.timeout.slowest);
    return () => clearTimeout(timer);
  }, [isShown]);
  useEffect(() => {
    if (!isOverPicture) return;
    const listening = new AbortController();
    const onGesture = (gesture: Event) => {
      if (gesture instanceof GestureEvent && gesture.kind === 'onTap') setIsShown((wasShown) => !wasShown);
    };
    // Captured, since what lies in the picture may keep its taps to itself.
    picture.current?.addEventListener('gesture', onGesture, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [picture, isOverPicture]);
  return isShown;
}
