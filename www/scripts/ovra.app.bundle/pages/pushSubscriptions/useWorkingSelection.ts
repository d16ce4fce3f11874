import { differenceBy, unionBy, xorBy } from 'es-toolkit';
import { useCallback, useMemo, useState } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { PageTypes } from '../../libs/PageTypes';
import type { Subscription } from '../../libs/push/Subscription';

type Subscriptions = readonly Subscription[];

/** What the user has ticked. Nothing comes of it before they confirm. */
export type WorkingSelection = {
  /** The subscription keys. */
  ticked: ReadonlySet<string>;
  /** Whether it differs from what the web services have been asked for. */
  isChanged: boolean;
  tick(subscriptions: Subscriptions): void;
  untick(keys: readonly string[]): void;
  revert(): void;
  /** Subscribes and unsubscribes what has changed, and leaves the page. */
  confirm(): void;
};

const idOf = ({ id }: Subscription) => id;

/** @param stored what is subscribed now */
export function useWorkingSelection(stored: Subscriptions): WorkingSelection {
  const [known, setKnown] = useState(stored);
  const [chosen, setChosen] = useState(stored);
  if (xorBy(known, stored, idOf).length > 0) {
    // What comes back only now, since its recorder was slow, was never unticked. What a web service has refused is.
    const kept = differenceBy(chosen, differenceBy(known, stored, idOf), idOf);
    setChosen(unionBy(kept, differenceBy(stored, known, idOf), idOf));
    setKnown(stored);
  }

  return {
    ticked: useMemo(() => new Set(chosen.map(idOf)), [chosen]),
    isChanged: xorBy(chosen, stored, idOf).length > 0,
    tick: useCallback((added: Subscriptions) => setChosen((before) => unionBy(before, added, idOf)), []),
    untick: useCallback(
      (keys: readonly string[]) => setChosen((before) => before.filter(({ id }) => !keys.includes(id))),
      [],
    ),
    revert: () => setChosen(stored),
    confirm() {
      for (const added of differenceBy(chosen, stored, idOf)) PushNotificationsActions.addSubscription(added);
      for (const removed of differenceBy(stored, chosen, idOf)) {
        PushNotificationsActions.removeSubscription(removed);
      }
      ApplicationActions.changePage(PageTypes.configuration);
    },
  };
}
