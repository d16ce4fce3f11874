import { differenceBy, intersectionBy, unionBy, xorBy } from 'es-toolkit';
import { useCallback, useMemo, useState } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { useUnsavedChanges } from '../../common/useUnsavedChanges';
import { PageTypes } from '../../libs/PageTypes';
import type { Subscription } from '../../libs/push/Subscription';
import { useStores } from '../../libs/useStores';
import { getOwnerKey } from '../../stores/pushNotifications/savedSubscriptions';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { withdrawUnsaved } from '../../utils/tellUnsaved';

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

/** No web service may notify of a recorder that the user has switched off or deleted. */
const isInUse = (subscription: Subscription) =>
  ServiceStore.isEnabled(subscription.service) && !ServerStore.isSwitchedOff(getOwnerKey(subscription));

/** @param getStored gives what is subscribed now */
export function useWorkingSelection(getStored: () => Subscriptions): WorkingSelection {
  const stored = useStores(getStored);
  const [known, setKnown] = useState(stored);
  const [chosen, setChosen] = useState(stored);
  if (xorBy(known, stored, idOf).length > 0) {
    // What comes back only now, since its recorder was slow, was never unticked. What a web service has refused is.
    const kept = differenceBy(chosen, differenceBy(known, stored, idOf), idOf);
    setChosen(unionBy(kept, differenceBy(stored, known, idOf), idOf));
    setKnown(stored);
  }

  /** What of the changes isn't in force. Whoever has left the page may have changed something elsewhere. */
  const listOpen = () => {
    const inForce = getStored();
    return {
      added: differenceBy(chosen, [...known, ...inForce], idOf).filter(isInUse),
      removed: intersectionBy(inForce, differenceBy(known, chosen, idOf), idOf),
    };
  };
  const apply = () => {
    const { added, removed } = listOpen();
    for (const subscription of added) PushNotificationsActions.addSubscription(subscription);
    for (const subscription of removed) PushNotificationsActions.removeSubscription(subscription);
  };
  useUnsavedChanges(() => (Object.values(listOpen()).flat().length > 0 ? apply : undefined));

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
      apply();
      withdrawUnsaved();
      ApplicationActions.changePage(PageTypes.configuration);
    },
  };
}
