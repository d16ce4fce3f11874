import { partition } from 'es-toolkit';
import { generateShortId } from '../../libs/GeneralUtils';
import { UxConstants } from '../../libs/UxConstants';
import type { InAppNotification } from '../../types/InAppNotification';
import type { Snackbar, SnackbarData } from '../../types/Snackbar';

export const createSnackbar = (data: SnackbarData): Snackbar => ({
  ...data,
  id: data.id ?? generateShortId(),
  timeout: data.timeout ?? UxConstants.timeout.medium,
});

/** The first one is shown, and stays for its time. Of a topic, only the latest news waits, unless that can be read now. */
export function addSnackbar(snackbars: readonly Snackbar[], added: Snackbar): readonly Snackbar[] {
  const [shown, ...waiting] = snackbars;
  const { topic, message } = added;
  if (!shown || topic === undefined) return [...snackbars, added];
  const others = [shown, ...waiting.filter((snackbar) => snackbar.topic !== topic)];
  const isShown = shown.topic === topic && shown.message === message;
  return isShown ? others : [...others, added];
}

export const createViewReducedSnackbar = (): Snackbar =>
  createSnackbar({
    message: KZ._('This view has more panels than this device can show. The last ones are left out.'),
    timeout: UxConstants.timeout.slow,
  });

export const createTourReducedSnackbar = (): Snackbar =>
  createSnackbar({
    message: KZ._(
      'Some views of this tour have more panels than this device can show. The last ones are left out.',
    ),
    timeout: UxConstants.timeout.slow,
  });

/** A card in its place. */
export type QueuedNotification = InAppNotification & { turn: symbol };

/** Behind the card that is shown, beside those that the user has asked for. Nobody reads through more. */
const MAX_WAITING_NOTIFICATIONS = 5;

/** The first one is shown. A newer one of the same id takes the place of the older one. */
export function addNotification(
  notifications: readonly QueuedNotification[],
  added: InAppNotification,
): readonly QueuedNotification[] {
  const known = notifications.findIndex(({ id }) => id === added.id);
  const isAwaited = notifications.length > 1; // one that is renewed all the time must let the next have its turn
  const queued = { turn: (isAwaited && notifications[known]?.turn) || Symbol(), ...added };
  if (known >= 0) return notifications.with(known, queued);
  // It comes before the first one that gives way to it.
  const place = notifications.findIndex(
    ({ givesWay }, index) =>
      givesWay === 'always' || (givesWay === 'toNews' && index > 0 && queued.givesWay !== 'toNews'),
  );
  const [shown = queued, ...waiting] = notifications.toSpliced(
    place < 0 ? notifications.length : place,
    0,
    queued,
  );
  const unasked = waiting.filter(({ givesWay }) => givesWay !== 'always');
  if (unasked.length <= MAX_WAITING_NOTIFICATIONS) return [shown, ...waiting];
  const least = findLeastMissed(partition(unasked, ({ givesWay }) => givesWay === 'toNews').flat());
  return [shown, ...waiting.filter((each) => each !== least)];
}

/** The oldest one gives way of which a newer one has the topic: sixteen cameras in the rain must not hide the one siren. */
function findLeastMissed(waiting: readonly QueuedNotification[]): QueuedNotification | undefined {
  const repeated = waiting.find(
    ({ topic }, place) =>
      topic !== undefined && waiting.findLastIndex((each) => each.topic === topic) > place,
  );
  return repeated ?? waiting[0];
}

/** The very same list when there is nothing to remove. */
export function removeById<Item extends { id: string }>(items: readonly Item[], id: string): readonly Item[] {
  const others = items.filter((item) => item.id !== id);
  return others.length < items.length ? others : items;
}
