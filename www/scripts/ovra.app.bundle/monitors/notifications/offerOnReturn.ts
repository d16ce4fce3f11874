import { steadyNow } from '@brinmoor/chain';
import ApplicationActions from '../../actions/ApplicationActions';
import { OUTSIDE_ACTIVITY } from '../../host/deviceActivity';
import { listenToActivity } from '../../inactivity/listenToActivity';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { addNotification, type QueuedNotification } from '../../stores/application/messages';
import type { InAppNotification } from '../../types/InAppNotification';

/**
 * Milliseconds without a touch after which somebody comes back. Whoever has only rested their hands may read a card twice. With a longer
 * time, whoever has left the phone on the desk for a moment would never hear of an alarm.
 */
const ABSENCE = 60_000;

/** The cards that have gone by themselves since anybody touched the device. No more than can wait to be shown. */
let missed: readonly QueuedNotification[] = [];

/** Notes a card that has gone by itself, as it is to be shown later. A newer one about the same doesn't take its place. */
export function offerOnReturn(card: InAppNotification): void {
  missed = addNotification(missed, { ...card, id: `${card.id}/${steadyNow()}` });
}

/**
 * Whoever comes back to the device is shown once more the cards that have gone since the last touch. The returned function ends
 * that.
 */
export function watchReturns(): () => void {
  let lastTouch = steadyNow();
  return listenToActivity(({ type }) => {
    if (type === 'pause' || type === OUTSIDE_ACTIVITY) return; // no touch
    const isBack = steadyNow() - lastTouch > ABSENCE;
    lastTouch = steadyNow();
    const cards = missed;
    missed = [];
    if (isBack) welcome(cards);
  });
}

function welcome(cards: readonly InAppNotification[]): void {
  const shown = ApplicationStore.getActiveInAppNotification();
  // It may have brought them, and has its whole time again.
  if (shown) ApplicationActions.setInAppNotification({ ...shown, turn: Symbol() });
  // Once the finger is up again, or it might tap on what has just appeared.
  window.setTimeout(() => {
    for (const card of cards) ApplicationActions.setInAppNotification({ ...card, givesWay: 'toNews' });
  }, UxConstants.interval.fast);
}
