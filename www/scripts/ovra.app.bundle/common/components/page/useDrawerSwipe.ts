import { useDrag } from '@use-gesture/react';
import ApplicationActions from '../../../actions/ApplicationActions';
import { GestureConstants } from '../../../libs/GestureConstants';

/** Quick and straight, unlike a finger that scrolls or rests. Milliseconds and pixels. */
const SWIPE = { duration: 220, distance: 60, velocity: GestureConstants.swipeVelocity };

/** What is swiped or selected itself, such as a switch or a text. */
const OWN_SWIPES = '[data-swiped], input, textarea';

/** Handlers for an element on which a swipe to the right opens the navigation drawer. */
export function useDrawerSwipe(isEnabled: boolean) {
  return useDrag(
    ({ swipe: [across, along], target }) => {
      const hasOwnSwipes = target instanceof Element && target.closest(OWN_SWIPES);
      if (!isEnabled || across !== 1 || along !== 0 || hasOwnSwipes) return;
      // A field would get the focus back after the drawer, and bring up the keyboard again.
      if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
      ApplicationActions.showNavigationDrawer(true);
    },
    { swipe: SWIPE, pointer: { capture: false, keys: false } },
  );
}
