import { steadyNow } from '@brinmoor/chain';
import ApplicationActions from '../actions/ApplicationActions';
import FrameActions, { type ShownFrame } from '../actions/FrameActions';
import ServiceActions, { type RenumberedServers } from '../actions/ServiceActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { getServiceKey, withoutOwners } from '../types/StoreUtils';

/** Milliseconds for which the quickest picture is the measure. Then one of the clocks may have been set. */
const MEMORY = 60_000;

/** Milliseconds that nobody notices. */
const TOLERANCE = 1000;

type Lead = { milliseconds: number; heardAt: number };

/** By server key. They outlive a log-out: the clock of a recorder goes on. */
type State = { leads: Readonly<Record<string, Lead>> };

/**
 * By how much the clocks of recorders are ahead of this device's, as their live pictures tell. Whatever they have recorded lies by
 * their own, which may be minutes off.
 */
class ClockStoreModel extends StoreModel<State> {
  constructor() {
    super({ leads: {} });
    this.bindListeners({
      onSetFrame: FrameActions.setFrame,
      onRenumberServers: ServiceActions.renumberServers,
      recycle: ApplicationActions.resetAllData,
    });
  }

  /** The next picture of each recorder tells anew. */
  onRenumberServers({ service }: RenumberedServers) {
    this.setState({ leads: withoutOwners(this.state.leads, getServiceKey(service)) });
  }

  onSetFrame({ item: { serverKey }, time, tellsClock }: ShownFrame) {
    if (!tellsClock) return this.preventChange();
    const known = this.state.leads[serverKey];
    const now = steadyNow();
    const milliseconds = time.getTime() - Date.now();
    // A picture that comes late tells too little.
    if (known && milliseconds <= known.milliseconds && now - known.heardAt < MEMORY)
      return this.preventChange();
    this.setState({ leads: { ...this.state.leads, [serverKey]: { milliseconds, heardAt: now } } });
    if (known && Math.abs(milliseconds - known.milliseconds) < TOLERANCE) this.changeSilently();
  }

  /** Milliseconds by which the clock of a recorder is ahead, or behind if negative; nothing while no picture has told. */
  static getLead(serverKey: string | undefined): number | undefined {
    return serverKey === undefined ? undefined : ClockStore.getState().leads[serverKey]?.milliseconds;
  }

  /** The present time by the clock of a recorder; by this device's as long as no picture has told. */
  static getNow(serverKey: string | undefined): Date {
    return new Date(Date.now() + (ClockStore.getLead(serverKey) ?? 0));
  }

  /** Until when a recorder may have recorded: one whose clock has fallen back still has what it recorded before. */
  static getLatest(serverKey: string | undefined): Date {
    return new Date(Math.max(Date.now(), ClockStore.getNow(serverKey).getTime()));
  }
}

const ClockStore = appFlux.createStore(ClockStoreModel, 'ClockStore');
export default ClockStore;
