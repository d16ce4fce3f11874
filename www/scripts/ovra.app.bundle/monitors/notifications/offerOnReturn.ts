import { steadyNow } from '@brinmoor/chain';
import ApplicationActions from '../../actions/ApplicationActions';
import { OUTSIDE_ACTIVITY } from '../../host/deviceActivity';
import { listenToActivity } from '../../inactivity/listenToActivity';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';

/** Milliseconds without a touch after which somebody comes back. Whoever only watches may rest their hands for some minutes. */
const ABSENCE = 300_000;

/** How to offer what has come and gone since anybody touched the device, by the ids of the cards. */
const missed = new Map<string, () => void>();

/** Offers something again whose card has gone by itself, unless somebody was there. */
export function offerOnReturn(id: string, offer: () => void): void {
  missed.delete(id); // the latest comes last
  missed.set(id, offer);
}

/** Waits for those who come back, until the returned function is called. */
export function watchReturns(): () => void {
  let lastTouch = steadyNow();
  return listenToActivity(({ type }) => {
    if (type === 'pause' || type === OUTSIDE_ACTIVITY) return;
    const now = steadyNow();
    const isBack = now - lastTouch > ABSENCE;
    lastTouch = now;
    const offers = [...missed.values()];
    missed.clear();
    // Once the finger is up again, or it might tap on what has just appeared.
    if (isBack) window.setTimeout(() => welcome(offers), UxConstants.interval.fast);
  });
}

function welcome(offers: readonly (() => void)[]): void {
  const shown = ApplicationStore.getActiveInAppNotification();
  if (shown) ApplicationActions.setInAppNotification(shown); // it may have brought them, and has its whole time again
  for (const offer of offers) offer();
}
