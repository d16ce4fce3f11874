/*
 * Keeps the soft triggers that each recorder has listed, filed by server key, and hands them out
 * sorted. A fetch replaces the whole list of one recorder, while status answers and switch reports
 * write to the trigger objects themselves, so the handlers decide whether a change is announced.
 * Triggers are released before their lists are dropped. Which of them are on the screen comes from
 * StatusStore, and how far a tap has got from TapStore.
 */
import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions, { type FetchedStatus, type ServerSettings } from '../actions/ServerActions';
import SoftTriggerActions, {
  type FetchedSoftTriggers,
  type SwitchReport,
} from '../actions/SoftTriggerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, ListSortTypes, sortItems } from '../libs/SortUtils';
import { getServerKey, isOwnedBy, withoutOwners } from '../types/StoreUtils';
import { whenDisconnected } from './owners';
import StatusStore from './StatusStore';
import TapStore from './TapStore';

type State = {
  /** By server key. Their `state` changes in place. */
  triggers: Readonly<Record<string, readonly KZWEB2.Trigger[]>>;
};

/** The soft triggers of every recorder. */
class SoftTriggerStoreModel extends StoreModel<State> {
  constructor() {
    super({ triggers: {} });
    this.bindListeners({
      onFetchSoftTriggersSuccess: SoftTriggerActions.fetchSoftTriggersSuccess,
      onSetSoftTriggerState: SoftTriggerActions.setSoftTriggerState,
      onReportSwitch: SoftTriggerActions.reportSwitch,
      onFetchStatusSuccess: ServerActions.fetchStatusSuccess,
      onUpdateServerSettings: ServerActions.updateServerSettings,
      onSetRunState: ApplicationActions.setRunState,
      onResetAllData: ApplicationActions.resetAllData,
    });
    whenDisconnected(this, (ownerKeys) => this.#remove(ownerKeys));
  }

  /** What is held on stays so, unless the recorder doesn't list it any more. */
  onFetchSoftTriggersSuccess({ server, triggers }: FetchedSoftTriggers) {
    const key = getServerKey(server);
    // Matched by id, since the new list may hold other objects for the same triggers. With 1 and 2
    // known and only 2 listed now, 1 is released.
    for (const known of this.state.triggers[key] ?? []) {
      if (!findById(triggers, known.id)) known.release();
    }
    this.setState({ triggers: { ...this.state.triggers, [key]: triggers } });
  }

  /**
   * Bound although it does nothing: without a handler the store wouldn't take part in the action,
   * and nobody would hear of the change.
   */
  onSetSoftTriggerState() {
    // The state of the trigger has changed in place, which is announced.
  }

  /** The recorder may have listed the trigger anew meanwhile. */
  onReportSwitch({ switched: { softTrigger } }: SwitchReport) {
    // Undefined once the recorder has dropped the trigger, and then there is nothing to write to.
    const live = SoftTriggerStore.getTriggerById(softTrigger.server, softTrigger.id);
    const latest = TapStore.getTap(softTrigger)?.item ?? softTrigger;
    if (live) live.state = latest.state;
  }

  /** Nothing is held on while nobody can see that it is. */
  onSetRunState(isPaused: boolean) {
    if (isPaused) this.#release(Object.keys(this.state.triggers));
    // The lists stay as they are, whether the application pauses or resumes.
    this.preventChange();
  }

  /** Most answers tell nothing new, and wake nobody. */
  onFetchStatusSuccess({ server, status }: FetchedStatus) {
    let hasChanged = false;
    for (const { instance, triggerState } of status.triggers) {
      const trigger = instance && SoftTriggerStore.getTriggerById(server, instance.id);
      // Passes over triggers that aren't listed here, states that are known already, and triggers
      // whose tap is at `sent`, so that a poll can't overwrite the state during that stage.
      if (!trigger || trigger.state === triggerState || TapStore.getStage(trigger) === 'sent') continue;
      trigger.state = triggerState;
      hasChanged = true;
    }
    if (!hasChanged) this.preventChange();
  }

  onUpdateServerSettings({ server }: ServerSettings) {
    // The recorder has no triggers here from now on, until its next successful fetch.
    this.#remove([getServerKey(server)]);
  }

  onResetAllData() {
    // Has to precede `recycle`, after which the state no longer leads to these triggers.
    this.#release(Object.keys(this.state.triggers));
    this.recycle();
  }

  /**
   * Tests every server key instead of looking keys up, since an owner may be a web service with
   * several recorders.
   */
  #release(ownerKeys: readonly string[]) {
    for (const [serverKey, triggers] of Object.entries(this.state.triggers)) {
      if (isOwnedBy(serverKey, ownerKeys)) for (const trigger of triggers) trigger.release();
    }
  }

  /** Removes what web services or recorders have brought. */
  #remove(ownerKeys: readonly string[]) {
    // Goes through the current state, so it must run before the lists are taken out.
    this.#release(ownerKeys);
    this.setState({
      triggers: withoutOwners(this.state.triggers, ...ownerKeys),
    });
  }

  /** Those of every recorder. */
  static getAllTriggers(sort?: ListSortType): readonly KZWEB2.Trigger[] {
    return sortTriggers(SoftTriggerStore.getState().triggers, sort);
  }

  static getTriggers(server: KZWEB2.Server | undefined, sort?: ListSortType): readonly KZWEB2.Trigger[] {
    // Without a server the key is undefined, which equals no trigger's key, so the result is
    // empty. Unlike `getAllTriggers`, this makes a new array on each call.
    const key = server && getServerKey(server);
    return SoftTriggerStore.getAllTriggers(sort).filter((trigger) => getServerKey(trigger.server) === key);
  }

  static getTriggerById(server: KZWEB2.Server | undefined, id: ItemId): KZWEB2.Trigger | undefined {
    const triggers = server && SoftTriggerStore.getState().triggers[getServerKey(server)];
    return findById(triggers ?? [], id);
  }

  /** Those on the screen, whose state is to be polled. */
  static getTriggerSubscriptions(): readonly { trigger: KZWEB2.Trigger; count: number }[] {
    // The subscribed object may be older than the list, so the current one is looked up by
    // recorder and id. A subscription whose trigger isn't listed at present is left out, but stays
    // in StatusStore.
    return StatusStore.getState().triggerSubscriptions.flatMap(({ item, count }) => {
      const trigger = SoftTriggerStore.getTriggerById(item.server, item.id);
      return trigger ? { trigger, count } : [];
    });
  }
}

const SoftTriggerStore = appFlux.createStore(SoftTriggerStoreModel, 'SoftTriggerStore');
export default SoftTriggerStore;

/**
 * Gives the same array again for the same lists and order. A trigger that changes its `state` in
 * place doesn't alter the order, as no sort looks at it.
 */
const sortTriggers = memoiseLast(
  (triggers: State['triggers'], sort: ListSortType = ListSortTypes.normal): readonly KZWEB2.Trigger[] => {
    // `flat` makes a new array, so sorting it in place leaves the lists in the state untouched.
    const all = Object.values(triggers).flat();
    return sort === ListSortTypes.normal ? all.sort(byPlace) : sortItems(all, ['name', 'id'], sort);
  },
);

/** By web service, recorder and id. */
const byPlace = (one: KZWEB2.Trigger, other: KZWEB2.Trigger) =>
  compareTexts(one.server.service.url(), other.server.service.url()) ||
  compareTexts(one.server.id, other.server.id) ||
  compareTexts(`${one.id}`.toLowerCase(), `${other.id}`.toLowerCase());

/**
 * Gives 1 for `b` and `a` (1 - 0), -1 the other way round, and 0 for equal texts, which lets `||`
 * in `byPlace` go on to the next criterion.
 */
const compareTexts = (one: string, other: string) => Number(one > other) - Number(one < other);
