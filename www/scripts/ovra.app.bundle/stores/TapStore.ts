import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import TapActions, { type TapProgress } from '../actions/TapActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { hasSensorStateUpdated } from '../libs/securityIntegrations/SecurityIntegrationsUtils';
import { getDeviceSensorKey, getSecurityIntegrationDeviceKey, getTriggerKey } from '../types/StoreUtils';
import type { Tap, TappedItem, TapStage } from '../types/Tap';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

type State = {
  /** The newest tap on each item until it is over, by the item's key. */
  taps: Readonly<Record<string, TapProgress>>;
  /** How often each trigger has ceased to be on for the user without their doing, by its key. */
  lapses: Readonly<Record<string, number>>;
};

const getKey = (item: TappedItem): string =>
  item instanceof KZWEB2.Trigger ? getTriggerKey(item) : getDeviceSensorKey(item);

/** What the user has tapped of doors, zones and triggers, and how far each tap has come. */
class TapStoreModel extends StoreModel<State> {
  constructor() {
    super({ taps: {}, lapses: {} });
    this.bindListeners({
      onBeginTap: TapActions.beginTap,
      onAdvanceTap: TapActions.advanceTap,
      onEndTap: TapActions.endTap,
      onResetAllData: ApplicationActions.resetAllData,
    });
  }

  onBeginTap(tap: Tap) {
    this.setState({ taps: { ...this.state.taps, [getKey(tap.item)]: { tap, stage: 'waiting' } } });
  }

  onAdvanceTap(progress: TapProgress) {
    const key = getKey(progress.tap.item);
    const known = this.state.taps[key];
    if (known?.tap !== progress.tap || known.stage === progress.stage) return this.preventChange();
    this.setState({ taps: { ...this.state.taps, [key]: progress } });
  }

  onEndTap(tap: Tap) {
    const key = getKey(tap.item);
    const { [key]: known, ...taps } = this.state.taps;
    if (known?.tap !== tap) return this.preventChange();
    const { lapses } = this.state;
    this.setState({ taps, lapses: isOn(tap) ? { ...lapses, [key]: (lapses[key] ?? 0) + 1 } : lapses });
  }

  onResetAllData() {
    this.recycle();
  }

  /** What of a device, or of all, is to be sent as soon as its recorder and a log-in are there. */
  static getWaiting(device?: KZWEB2.SecurityIntegrationsDevice): readonly Tap<Sensor>[] {
    const deviceKey = device && getSecurityIntegrationDeviceKey(device);
    return Object.values(TapStore.getState().taps).flatMap(({ tap, stage }) => {
      if (!isForSensor(tap) || (stage !== 'waiting' && stage !== 'asked')) return [];
      const isMeant = !deviceKey || getSecurityIntegrationDeviceKey(tap.item.device) === deviceKey;
      return isMeant ? [tap] : [];
    });
  }

  /** The newest tap on an item, unless it is over. */
  static getTap<Item extends TappedItem>(item: Item): Tap<Item> | undefined {
    return TapStore.getState().taps[getKey(item)]?.tap as Tap<Item> | undefined; // a key is that of one kind alone
  }

  static getStage(item: TappedItem): TapStage | undefined {
    return TapStore.getState().taps[getKey(item)]?.stage;
  }

  /** Whether a tap is neither over nor replaced by another one. */
  static isWanted(tap: Tap): boolean {
    return TapStore.getTap(tap.item) === tap;
  }

  /** Whether what was tapped is still to happen, as far as anybody can see: "(Sending Action)". */
  static isOnItsWay(item: TappedItem): boolean {
    const stage = TapStore.getStage(item);
    return stage === 'waiting' || (stage === 'sent' && !TapStore.isShown(item));
  }

  /** Whether a sensor shows by now what was asked of it, though there is no answer yet. */
  static isShown(item: TappedItem): boolean {
    const tap = TapStore.getTap(item);
    if (!tap || item instanceof KZWEB2.Trigger || tap.isNothingNew) return false;
    return hasSensorStateUpdated(item, tap.action);
  }

  /** Whether the user wants a trigger to be on: then the next tap switches it off, or takes the last one back. */
  static isWantedOn(trigger: KZWEB2.Trigger): boolean {
    const tap = TapStore.getTap(trigger);
    return tap !== undefined && isOn(tap);
  }

  /**
   * For `useGuardedPress`: a trigger may be switched back at once, but whoever presses "Turn Off" while it goes off by itself
   * must not switch it on.
   */
  static getPressIdentity(trigger: KZWEB2.Trigger): string {
    const key = getTriggerKey(trigger);
    return `${key} ${TapStore.getState().lapses[key] ?? 0}`;
  }
}

const isForSensor = (tap: Tap): tap is Tap<Sensor> => !(tap.item instanceof KZWEB2.Trigger);

const isOn = ({ item, action }: Tap): boolean =>
  item instanceof KZWEB2.Trigger && action === KZWEB2.triggerState.on;

const TapStore = appFlux.createStore(TapStoreModel, 'TapStore');
export default TapStore;
