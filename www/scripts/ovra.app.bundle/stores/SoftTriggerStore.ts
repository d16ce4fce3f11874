import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type FetchedStatus, type ServerSettings } from '../actions/ServerActions';
import SoftTriggerActions, { type FetchedSoftTriggers } from '../actions/SoftTriggerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { countSubscriber, type Subscription, withoutItemsOf } from '../libs/subscriptions';
import { getServerKey, getTriggerKey, withoutOwners } from '../types/StoreUtils';
import { whenDisconnected } from './owners';

type State = {
  /** By server key. Their `state` changes in place. */
  triggers: Readonly<Record<string, readonly KZWEB2.Trigger[]>>;
  /** One for each trigger, also when its recorder has listed it anew since. */
  subscriptions: readonly Subscription<KZWEB2.Trigger>[];
};

/** The soft triggers of every recorder, and those on the screen, whose state is to be polled. */
class SoftTriggerStoreModel extends StoreModel<State> {
  constructor() {
    super({ triggers: {}, subscriptions: [] });
    this.bindListeners({
      onFetchSoftTriggersSuccess: SoftTriggerActions.fetchSoftTriggersSuccess,
      onSubscribeToTriggerUpdates: SoftTriggerActions.subscribeToTriggerUpdates,
      onUnsubscribeFromTriggerUpdates: SoftTriggerActions.unsubscribeFromTriggerUpdates,
      onFetchStatusSuccess: ServerActions.fetchStatusSuccess,
      onUpdateServerSettings: ServerActions.updateServerSettings,
      recycle: ApplicationActions.resetAllData,
    });
    whenDisconnected(this, (ownerKeys) => this.#remove(ownerKeys));
  }

  onFetchSoftTriggersSuccess({ server, triggers }: FetchedSoftTriggers) {
    this.setState({ triggers: { ...this.state.triggers, [getServerKey(server)]: triggers } });
  }

  onSubscribeToTriggerUpdates(trigger: KZWEB2.Trigger) {
    this.setState({ subscriptions: countSubscriber(this.state.subscriptions, trigger, 1, getTriggerKey) });
  }

  onUnsubscribeFromTriggerUpdates(trigger: KZWEB2.Trigger) {
    this.setState({
      subscriptions: countSubscriber(this.state.subscriptions, trigger, -1, getTriggerKey),
    });
  }

  /** Most answers tell nothing new, and wake nobody. */
  onFetchStatusSuccess({ server, status }: FetchedStatus) {
    let hasChanged = false;
    for (const { instance, triggerState } of status.triggers) {
      const trigger = instance && SoftTriggerStore.getTriggerById(server, instance.id);
      if (!trigger || trigger.state === triggerState) continue;
      trigger.state = triggerState;
      hasChanged = true;
    }
    if (!hasChanged) this.preventChange();
  }

  onUpdateServerSettings({ server }: ServerSettings) {
    this.#remove([getServerKey(server)]);
  }

  /** Removes what web services or recorders have brought. */
  #remove(ownerKeys: readonly string[]) {
    this.setState({
      triggers: withoutOwners(this.state.triggers, ...ownerKeys),
      subscriptions: withoutItemsOf(this.state.subscriptions, ownerKeys),
    });
  }

  static getTriggerById(server: KZWEB2.Server | undefined, id: ItemId): KZWEB2.Trigger | undefined {
    const triggers = server && SoftTriggerStore.getState().triggers[getServerKey(server)];
    return findById(triggers ?? [], id);
  }

  static getTriggerSubscriptions(): readonly { trigger: KZWEB2.Trigger; count: number }[] {
    return SoftTriggerStore.getState().subscriptions.map(({ item, count }) => ({ trigger: item, count }));
  }
}

const SoftTriggerStore = appFlux.createStore(SoftTriggerStoreModel, 'SoftTriggerStore');
export default SoftTriggerStore;
