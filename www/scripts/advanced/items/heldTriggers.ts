import { Trigger } from '../../api-v2/events/Trigger';
import type { SwitchOutcome } from '../../api-v2/events/TriggerSwitch';
import { triggerState } from '../../api-v2/head/states';
import type { Server } from '../../api-v2/Server';
import { renewLogin } from '../../api-v2/server/renewLogin';
import { publish, subscribe } from '../core/bus';
import { tellOutside } from '../core/outside';
import { showAlert } from '../kit/modal/showAlert';
import { describeOutcome } from '../systems/describeOutcome';
import { keyOf } from './keyOf';
import { markedBy } from './markers';
import { nameOfTrigger } from './nameOfTrigger';

/** `server` is the one under which the hold began: a soft trigger is given another for the end of its session. */
type Hold = { readonly trigger: Trigger; readonly server: Server };

/**
 * Holds on the soft triggers that the user has switched on from this page. Each hold ends with a switch, with its failure,
 * with the session of its system, and with the page.
 */
class HeldTriggers {
  readonly #holds = new Map<string, Hold>();
  /** The latest switches that have had no answer yet. */
  readonly #sent = new Map<string, object>();

  constructor() {
    subscribe('activateTrigger', (trigger) => this.#switchOn(trigger));
    subscribe('deactivateTrigger', (trigger) => this.#switchOff(trigger));
    subscribe('mapTriggerNodeChecked', (element) => {
      const trigger = markedBy(element);
      if (trigger instanceof Trigger)
        publish(this.isHeld(trigger) ? 'deactivateTrigger' : 'activateTrigger', trigger);
    });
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
      showAlert(describeOutcome(outcome, nameOfTrigger(trigger)));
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
    const { server } = trigger;
    const { sessionId } = server;
    // Once more, where only the log-in was missing, and the user still waits for it.
    const hear = async (outcome: SwitchOutcome) => {
      const isRefused = outcome === 'refused' && state === triggerState.on;
      const login = isRefused ? await renewLogin(server, sessionId) : 'holds';
      if (login === 'renewed' && this.#sent.get(key) === command) trigger.toggle(state, conclude);
      else conclude(outcome);
    };
    this.#sent.set(key, command);
    try {
      trigger.toggle(state, hear);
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

/**
 * It lasts as long as the page. It is made with this module, before all widgets, and so it hears first that the page is closed: an "off"
 * has to leave before the log-out.
 */
export const heldTriggers = new HeldTriggers();
