import type { ActionReference, PayloadOf } from './actions';
import type { DispatchedAction, Dispatcher, Receiver } from './Dispatcher';
import { noteRead, type Readable } from './reads';
import { throwAll } from './throwAll';

export type ChangeListener<State> = (state: State) => void;

/** What every store offers to its users, beside the getters of its class. */
export type StoreHandle<State> = {
  /** The fields as they are now. A change makes a new record, so this one can be kept and compared. */
  getState(): Readonly<State>;
  /** One field alone: whoever asks for no more in `useStores` or `followStores` hears of no change of the others. */
  getField<Name extends keyof State>(name: Name): State[Name] | undefined;
  /** Calls back after every change, until the returned function is called. */
  listen(callback: ChangeListener<State>): () => void;
  /** Ends every subscription of this very callback. */
  unlisten(callback: ChangeListener<State>): void;
};

// biome-ignore lint/suspicious/noConfusingVoidType: a plain `void` would let a handler return `false`, to no effect.
type Handler<Payload> = (payload: Payload) => void | undefined;

type HandlerOf<Reference extends ActionReference> = [PayloadOf<Reference>] extends [never]
  ? 'This action returns nothing, so no store ever hears of it.'
  : Handler<PayloadOf<Reference>>;

type Subscription<State> = { readonly callback: ChangeListener<State>; active: boolean };

/** The base of every store: it binds actions to handlers, and holds the state that they set. */
export abstract class StoreModel<State extends object> implements Receiver {
  name = '';
  #dispatcher: Dispatcher | undefined;
  #instance: StoreHandle<State> | undefined;
  readonly #initialState: State;
  #state: State;
  readonly #handlers = new Map<string, Handler<never>[]>();
  /** What was asked for by itself, as `getField` notes it. */
  readonly #fields = new Map<keyof State, Readable>();
  /** Replaced on every change, never altered: whoever walks the list keeps the one it began with. */
  #subscriptions: readonly Subscription<State>[] = [];
  #isHandling = false;
  /** Whether nothing is to be announced, whatever has changed. */
  #isSilent = false;
  /** Whether a handler has set nothing, or only what was there. Another one may still change something. */
  #isUpToDate = false;

  constructor(initialState: State) {
    this.#initialState = initialState;
    this.#state = initialState;
  }

  /**
   * Gets every dispatched action, and gives the next state, or the very same one where nothing changes. For the few
   * stores that follow actions by pattern.
   */
  protected reduce?(state: State, action: DispatchedAction): State;

  get state(): Readonly<State> {
    return this.#state;
  }

  getState(): Readonly<State> {
    return this.#state;
  }

  /** Calls the handler of each name with the payload of its action. */
  bindListeners<Bound extends Record<string, ActionReference>>(
    this: { [Name in keyof Bound]: HandlerOf<Bound[Name]> } & StoreModel<State>,
    bound: Bound,
  ): void {
    for (const [name, action] of Object.entries(bound)) {
      this.bindAction(action, this[name as keyof Bound] as Handler<unknown>);
    }
  }

  /** Calls a function with the payload of an action: for handling that several stores share. */
  bindAction<Reference extends ActionReference>(
    { id }: Reference,
    handler: Handler<PayloadOf<Reference>>,
  ): void {
    this.#handlers.set(id, [...(this.#handlers.get(id) ?? []), handler]);
  }

  /**
   * Merges the fields into the state. During a dispatch the change is announced once, at the end. Fields that hold
   * these very values already are no change.
   */
  setState(fields: Partial<State>): void {
    if (Object.entries(fields).every(([name, value]) => this.#state[name as keyof State] === value)) {
      this.#isUpToDate = true;
      return;
    }
    this.#state = { ...this.#state, ...fields };
    if (!this.#isHandling) this.emitChange();
  }

  /** Returns to the initial state. */
  recycle(): void {
    this.#state = this.#initialState;
    if (!this.#isHandling) this.emitChange();
  }

  /** For a handler that has nothing to set. What others set for the same action is announced all the same. */
  preventChange(): void {
    this.#isUpToDate = true;
  }

  /** Announces nothing for the action being handled, whatever it has changed. */
  changeSilently(): void {
    this.#isSilent = true;
  }

  /** Lets other stores handle the current action first. */
  waitFor(...stores: readonly StoreHandle<unknown>[]): void {
    this.#dispatcher?.waitFor(stores.map(modelOf));
  }

  /** The store as its users see it. */
  getInstance(): StoreHandle<State> {
    if (!this.#instance) throw new Error('A store has no instance before it is made.');
    return this.#instance;
  }

  /** Tells every subscriber of a change, also when another one fails. */
  emitChange(): void {
    // A recorder or a web service changes in place: whoever compares records must see that, too.
    this.#state = { ...this.#state };
    const failures: unknown[] = [];
    for (const subscription of this.#subscriptions) {
      try {
        if (subscription.active) subscription.callback(this.#state);
      } catch (failure) {
        failures.push(failure);
      }
    }
    throwAll(failures);
  }

  listen(callback: ChangeListener<State>): () => void {
    if (typeof callback !== 'function') throw new TypeError('listen expects a function');
    this.#subscriptions = [...this.#subscriptions, { callback, active: true }];
    return () => this.unlisten(callback);
  }

  unlisten(callback: ChangeListener<State>): void {
    this.#subscriptions = this.#subscriptions.filter((subscription) => {
      if (subscription.callback === callback) subscription.active = false;
      return subscription.active;
    });
  }

  handles(actionId: string): boolean {
    return this.reduce !== undefined || this.#handlers.has(actionId);
  }

  handle(action: DispatchedAction): void {
    const before = this.#state;
    const handlers = this.#handlers.get(action.id) ?? [];
    this.#isHandling = true;
    this.#isSilent = false;
    this.#isUpToDate = handlers.length === 0;
    try {
      for (const handler of handlers) handler.call(this, action.payload as never);
      if (this.reduce) this.#state = this.reduce(this.#state, action);
    } finally {
      this.#isHandling = false;
    }
    const hasNothingNew = this.#isUpToDate && this.#state === before;
    if (!this.#isSilent && !hasNothingNew) this.emitChange();
  }

  /** Makes the store that users import: the getters of the class, and the operations of every store. */
  attach(dispatcher: Dispatcher, name: string, getters: object): StoreHandle<State> {
    this.name = name;
    this.#refuseUnboundHandlers();
    this.#dispatcher = dispatcher;
    this.#instance = Object.assign(getters, {
      getState: () => {
        noteRead(this);
        return this.#state;
      },
      getField: <Name extends keyof State>(name: Name) => {
        noteRead(this.#findField(name));
        return this.#state[name];
      },
      listen: (callback: ChangeListener<State>) => this.listen(callback),
      unlisten: (callback: ChangeListener<State>) => this.unlisten(callback),
    });
    models.set(this.#instance, this);
    dispatcher.register(this);
    return this.#instance;
  }

  #findField(name: keyof State): Readable {
    const known = this.#fields.get(name);
    if (known) return known;
    const field: Readable = {
      getState: () => this.#state[name],
      listen: (callback) => this.listen(callback),
      store: this,
    };
    this.#fields.set(name, field);
    return field;
  }

  /** A handler that is missing in `bindListeners` would do nothing, without a word. */
  #refuseUnboundHandlers(): void {
    const bound = new Set<unknown>([...this.#handlers.values()].flat());
    const unbound = listMethods(this).find(
      (name) => /^on[A-Z]/.test(name) && !bound.has(this[name as keyof this]),
    );
    if (unbound) throw new Error(`${this.name} binds no action to ${unbound}.`);
  }
}

/** Those of the class of a store, and of those between it and the base of every store. */
function listMethods(instance: object): string[] {
  const methods = Object.getPrototypeOf(instance);
  return methods === StoreModel.prototype
    ? []
    : [...Object.getOwnPropertyNames(methods), ...listMethods(methods)];
}

const models = new WeakMap<object, Receiver>();

function modelOf(store: object): Receiver {
  const model = models.get(store);
  if (!model) throw new Error('waitFor expects stores.');
  return model;
}
