import { useState } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { SwipeHorizontal } from '../common/card/SwipeHorizontal';
import { Transition } from '../common/components/Transition';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import { useTimeout } from '../libs/useTimeout';
import ApplicationStore from '../stores/ApplicationStore';
import styles from './InAppNotification.module.css';
import { NotificationCard } from './NotificationCard';

/** Shows what has just arrived at the top of the screen, one card after another. The application has one. */
export function InAppNotification() {
  const notification = useStores(ApplicationStore.getActiveInAppNotification);
  const [swipes, setSwipes] = useState(0);
  // Ends this card and no other, however late or often a button calls it.
  const dismiss = () => notification && ApplicationActions.deleteInAppNotification(notification.id);
  const onTimeout = () => {
    dismiss();
    notification?.onTimeout?.();
  };
  const isPaused = useStores(ApplicationStore.isAppPaused); // it has the whole time again after that
  useTimeout(isPaused ? undefined : notification?.turn, notification?.timeout || undefined, onTimeout);

  const onSwipedAway = () => {
    setSwipes(swipes + 1);
    dismiss();
  };

  return (
    // Always there: screen readers only speak of changes in a region that they know already.
    <div className={styles.layer} aria-live="polite" data-beside-layers>
      {/* A card that is swiped away has left already: a new transition knows nothing of it. */}
      <Transition key={swipes} className={styles.place} leaveTime={UxConstants.animation.medium}>
        {notification && (
          <SwipeHorizontal
            key={notification.id}
            className={styles.swipe}
            direction={['left', 'right']}
            onThreshold={onSwipedAway}
          >
            <NotificationCard notification={notification} onDismiss={dismiss} />
          </SwipeHorizontal>
        )}
      </Transition>
    </div>
  );
}
