import { formatString } from '@brinmoor/localization/formatString';
import { Trigger } from '../../api-v2/events/Trigger';
import type { SwitchOutcome } from '../../api-v2/events/TriggerSwitch';
import { triggerState } from '../../api-v2/head/states';
import type { Server } from '../../api-v2/Server';
import { publish, subscribe } from '../core/bus';
import { tellOutside } from '../core/outside';
import { _ } from '../core/texts';
import { keyOf } from '../items/keyOf';
import { nameOfTrigger } from '../items/nameOfTrigger';
import { showAlert } from '../kit/modal/showAlert';

/** `server` is the one under which the hold began: a soft trigger is given another for the end of its session. */
type Hold = { readonly trigger: Trigger; readonly server: Server };

/**
 * Holds on the soft triggers that the user has switched on from this page. Each hold ends with a switch, with its failure,
 * with the session of its system, and with the page.
 */
export class HeldTriggers {
  readonly #holds = new Map<string, Hold>();
  /** The latest switches that have had no answer yet. */
  readonly #sent = new Map<string, object>();

  constructor() {
    subscribe('activateTrigger', (trigger) => this.#switchOn(trigger));
    subscribe('deactivateTrigger', (trigger) => this.#switchOff(trigger));
    subscribe('serverLoaded', (id, isLoaded) => {
      if (isLoaded) return;
      const lost = [...this.#holds.values()].filter(({ server }) => server.id === id);
      for (const { trigger, server } of lost) new Trigger(server, trigger.id).release(); // its listener tells the user
    });
    addEventListener('pagehide', () => {
      for (const [key, { trigger }] of this.#holds) {
        this.#holds.delete(key);
        trigger.release(); // or the last word would wait for an answer that nobody hears any more
        this.#send(trigger, triggerState.off);
      }
    });
  }

  isHeld(trigger: Trigger): boolean {
    return this.#holds.has(keyOf(trigger));
  }

  /** Whether the system has not answered yet to the latest switch. */
  isSending(trigger: Trigger): boolean {
    return this.#sent.has(keyOf(trigger));
  }

  #switchOn(trigger: Trigger): void {
    const key = keyOf(trigger);
    if (this.#holds.has(key)) {
      this.#tell();
      return;
    }
    const hold = { trigger, server: trigger.server };
    this.#holds.set(key, hold);
    this.#send(trigger, triggerState.on, (outcome) => {
      if (outcome === 'accepted' || this.#holds.get(key) !== hold) return;
      this.#holds.delete(key);
      showAlert(describe(outcome, nameOfTrigger(trigger)));
    });
  }

  #switchOff(trigger: Trigger): void {
    // If that fails, the trigger goes off by itself a moment later.
    if (this.#holds.delete(keyOf(trigger))) this.#send(trigger, triggerState.off);
  }

  #send(trigger: Trigger, state: number, onOutcome?: (outcome: SwitchOutcome) => void): void {
    const key = keyOf(trigger);
    const command = {};
    const conclude = (outcome: SwitchOutcome) => {
      if (this.#sent.get(key) === command) this.#sent.delete(key);
      onOutcome?.(outcome);
      this.#tell();
    };
    this.#sent.set(key, command);
    try {
      trigger.toggle(state, conclude);
      tellOutside(({ Actions }) => Actions.SoftTriggerActions.toggleTrigger({ trigger, state }));
    } catch {
      conclude('refused'); // the web service would want a key that this page was not given
      return;
    }
    this.#tell();
  }

  #tell(): void {
    publish(
      'userActivatedTriggers',
      [...this.#holds.values()].map(({ trigger }) => trigger),
    );
  }
}

function describe(outcome: Exclude<SwitchOutcome, 'accepted'>, name: string): string {
  if (outcome === 'refused') return formatString(_('Unable to perform action on {0}'), [name]);
  if (outcome === 'released') return formatString(_('{0} is no longer held on.'), [name]);
  return formatString(_('No answer about {0}. The action may have been carried out.'), [name]);
}
