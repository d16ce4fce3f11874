import { triggerState } from '../head/states';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import { type SwitchListener, switches, TriggerSwitch } from './TriggerSwitch';

/** A soft trigger: a named switch of a recorder, which goes off by itself a few seconds after it was switched on. */
export class Trigger {
  constructor(
    public server: Server,
    public id: ItemId = '',
    public name = 'Unnamed Trigger',
    public state: number = triggerState.unknown,
  ) {}

  /**
   * Switches the trigger, and holds it on until it is switched off. Throws where the web service lacks a key for it.
   *
   * @param state one of `triggerState`; without it, the state flips
   * @param listener hears the answer, and when a hold has ended by itself; with it, a hold ends that has failed
   * @returns the new state
   */
  toggle(
    state: number = this.state === triggerState.off ? triggerState.on : triggerState.off,
    listener?: SwitchListener,
  ): number {
    this.#getSwitch().turn({ trigger: this, state, listener });
    return this.state;
  }

  /** Holds the trigger on no longer, and sends nothing: the web service switches it off a moment later. */
  release(): void {
    switches.get(this.server)?.get(`${this.id}`)?.release();
  }

  #getSwitch(): TriggerSwitch {
    const known = switches.get(this.server) ?? new Map<string, TriggerSwitch>();
    switches.set(this.server, known);
    const own = known.get(`${this.id}`) ?? new TriggerSwitch();
    known.set(`${this.id}`, own);
    return own;
  }
}
