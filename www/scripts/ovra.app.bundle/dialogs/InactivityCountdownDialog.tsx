import { useEffect, useState } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { Dialog } from '../common/components/Dialog';
import { formatString } from '../libs/UiUtils';
import { IDLE_COUNTDOWN_DURATION } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';

const SECOND = 1000;
const COUNTDOWN_START = IDLE_COUNTDOWN_DURATION;

/** Warns that live video is about to stop. It has no button: whatever the user does takes it away. */
export function InactivityCountdownDialog() {
  const isShown = useStores(ApplicationStore.getInactivityCountdownState);
  return isShown && <Countdown />;
}

function Countdown() {
  const [timeLeft, setTimeLeft] = useState(COUNTDOWN_START);
  useEffect(() => {
    let left = COUNTDOWN_START;
    const timer = setInterval(() => {
      left -= SECOND;
      // Still here: the video has ended by itself meanwhile, and there was nothing to stop.
      if (left < 0) ApplicationActions.showInactivityTimeoutCountdown(false);
      else setTimeLeft(left);
    }, SECOND);
    return () => clearInterval(timer);
  }, []);

  return (
    <Dialog title={KZ._('Inactivity Timeout')}>
      {timeLeft > SECOND
        ? formatString(KZ._('Live streams will disconnect in {0} seconds due to inactivity'), [
            timeLeft / SECOND,
          ])
        : KZ._('Live streams will disconnect in 1 second due to inactivity.')}
    </Dialog>
  );
}
