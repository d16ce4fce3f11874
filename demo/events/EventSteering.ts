import type { Id } from '../Id';

/** When a soft trigger came on, in milliseconds since 1970. One that is kept on by further requests came on once. */
export type TriggerSwitch = { recorder: number; trigger: number; time: number };

/** Soft triggers, event links and analytic rules. */
export type EventSteering = {
  /** Every time that a soft trigger came on, oldest first. */
  triggerSwitches(): TriggerSwitch[];
  /** Switches a soft trigger, which then stays so until a client switches it. */
  setTrigger(recorder: Id, trigger: Id, isOn: boolean): void;
  /**
   * Triggers a link of event monitoring: by the item that its source names, unless another one is given.
   *
   * @param recorder that of the link's source
   */
  triggerLink(recorder: Id, guid: string, id?: Id, extraId?: string): void;
  /** Has an analytic rule find something: whoever has passed its camera last. */
  triggerRule(recorder: Id, rule: Id): Promise<void>;
  /**
   * Whether links and rules are also triggered by what moves in the pictures, and not only by what clients and tests do.
   * They are, except in browser tests, until they are told otherwise.
   */
  setNaturalEvents(isOn: boolean): void;
};
