import { throwAll } from './throwAll';

/** What travels from an action to the stores. */
export type DispatchedAction = { readonly id: string; readonly payload: unknown };

/** The part of a store that the dispatcher sees. */
export type Receiver = {
  readonly name: string;
  /** Whether the store has a say in this action. */
  handles(actionId: string): boolean;
  handle(action: DispatchedAction): void;
};

type Listener = (action: DispatchedAction) => void;

type Dispatch = {
  readonly action: DispatchedAction;
  readonly begun: Set<Receiver>;
  readonly finished: Set<Receiver>;
  readonly failures: unknown[];
};

/** Hands one action at a time to the stores, in the order in which they were made. */
export class Dispatcher {
  readonly #receivers: Receiver[] = [];
  readonly #listeners = { before: new Set<Listener>(), after: new Set<Listener>() };
  #current: Dispatch | undefined;

  register(receiver: Receiver): void {
    if (this.#receivers.some(({ name }) => name === receiver.name)) {
      throw new Error(`There is already a store named ${receiver.name}.`);
    }
    this.#receivers.push(receiver);
  }

  /** Tells of every action before or after the stores handle it, until the returned function is called. */
  listen(moment: 'before' | 'after', listener: Listener): () => void {
    const listeners = this.#listeners[moment];
    listeners.add(listener);
    return () => listeners.delete(listener);
  }

  /** Every store gets the action, also when another one fails. What failed is thrown at the end. */
  dispatch(action: DispatchedAction): void {
    if (this.#current) {
      const { id } = this.#current.action;
      throw new Error(`${action.id} was fired while ${id} is being dispatched: use its deferred form.`);
    }
    const failures: unknown[] = [];
    this.#current = { action, begun: new Set(), finished: new Set(), failures };
    this.#tell('before', this.#current);
    for (const receiver of this.#receivers) this.#pass(receiver);
    this.#tell('after', this.#current);
    this.#current = undefined;
    throwAll(failures);
  }

  /** Lets the given stores handle the current action before the caller goes on. */
  waitFor(receivers: readonly Receiver[]): void {
    for (const receiver of receivers) this.#pass(receiver);
  }

  #tell(moment: 'before' | 'after', { action, failures }: Dispatch): void {
    for (const listener of this.#listeners[moment]) {
      try {
        listener(action);
      } catch (failure) {
        failures.push(failure);
      }
    }
  }

  #pass(receiver: Receiver): void {
    if (!this.#current || this.#current.finished.has(receiver)) return;
    const { action, begun, finished, failures } = this.#current;
    if (!receiver.handles(action.id)) return;
    if (begun.has(receiver)) {
      throw new Error(`${receiver.name} waits for itself while handling ${action.id}.`);
    }
    begun.add(receiver);
    try {
      receiver.handle(action);
    } catch (failure) {
      failures.push(failure);
    }
    finished.add(receiver);
  }
}
