import { handOf } from '@brinmoor/presses';
import type { PointerEvent as ReactPointerEvent } from 'react';
import ApplicationActions from '../../../actions/ApplicationActions';
import { GestureConstants } from '../../../libs/GestureConstants';
import { followFinger } from '../../gestures/followFinger';
import { SidewaysSpeed } from '../../gestures/SidewaysSpeed';

/** Quick and straight, unlike a finger that scrolls or rests. Milliseconds and pixels. */
const SWIPE = { duration: 220, distance: 60, deviation: 60 };

/** What is swiped, dragged or selected itself, such as a switch, a panel or a text. */
const OWN_SWIPES = '[data-swiped], [data-draggable], input, textarea';

/** Opens the navigation drawer when the finger that has gone down makes a swipe to the right. */
export function openDrawerBySwipe({ nativeEvent: down, target }: ReactPointerEvent): void {
  const hasOwnSwipes = target instanceof Element && target.closest(OWN_SWIPES);
  if (!down.isPrimary || down.button !== 0 || hasOwnSwipes) return;
  const speed = new SidewaysSpeed(down);
  followFinger(down, {
    onMove: (event) => speed.note(event),
    onSwipe(up) {
      const isQuick = up.timeStamp - down.timeStamp < SWIPE.duration;
      const isStraight = Math.abs(up.clientY - down.clientY) <= SWIPE.deviation;
      const isThrown = speed.getLast(up) > GestureConstants.swipeVelocity;
      if (!isQuick || !isStraight || !isThrown || up.clientX - down.clientX <= SWIPE.distance) return;
      if (handOf(up) === 'mouse' && getSelection()?.type === 'Range') return; // it has marked a text
      // A field would get the focus back after the drawer, and bring up the keyboard again.
      if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
      ApplicationActions.showNavigationDrawer(true);
    },
  });
}
