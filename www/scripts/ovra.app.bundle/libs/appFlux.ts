import { type ActionReference, type ActionSet, createActionSet, type PayloadOf } from './flux/actions';
import { type DispatchedAction, Dispatcher } from './flux/Dispatcher';
import { type StoreHandle, StoreModel } from './flux/StoreModel';

export type { ActionReference, PayloadOf } from './flux/actions';
export type { DispatchedAction } from './flux/Dispatcher';
export { type StoreHandle, StoreModel } from './flux/StoreModel';

type StateOf<Model> = Model extends { readonly state: infer State } ? State : never;

/** A store class whatever its state is. */
type AnyStoreModel = Pick<StoreModel<object>, 'recycle'> & {
  attach(dispatcher: Dispatcher, name: string, getters: object): object;
};

/** A store: what every store offers, and the static getters of its class. */
export type Store<ModelClass extends { prototype: object }> = StoreHandle<StateOf<ModelClass['prototype']>> &
  Omit<ModelClass, 'prototype'>;

/** Every action set and every store of the application is made here, so there is one dispatcher. */
class AppFlux {
  readonly #dispatcher = new Dispatcher();
  readonly #setNames = new Set<string>();
  readonly #models = new Map<string, { recycle(): void }>();

  /** Makes an action of each method. The name is given, since a minified build renames classes. */
  createActions<Methods extends object, const Name extends string>(
    MethodSet: new () => Methods,
    name: Name,
  ): ActionSet<Methods, Name> {
    if (this.#setNames.has(name)) throw new Error(`There is already an action set named ${name}.`);
    this.#setNames.add(name);
    return createActionSet(this.#dispatcher, MethodSet, name);
  }

  createStore<ModelClass extends { prototype: AnyStoreModel; new (): AnyStoreModel }>(
    Model: ModelClass,
    name: string,
  ): Store<ModelClass> {
    const model = new Model();
    const store = model.attach(this.#dispatcher, name, gettersOf(Model));
    this.#models.set(name, model);
    return store as Store<ModelClass>;
  }

  /**
   * Lets a manager follow an action until the returned function is called. It is told after the stores and still
   * within the dispatch, so it fires only deferred actions.
   */
  listenTo<Reference extends ActionReference>(
    action: Reference,
    listener: (payload: PayloadOf<Reference>) => void,
  ): () => void {
    return this.#dispatcher.listen('after', onlyFor(action, listener));
  }

  /** The same, but told before the stores: for what ends with the action, and is known to them alone. */
  listenBefore<Reference extends ActionReference>(
    action: Reference,
    listener: (payload: PayloadOf<Reference>) => void,
  ): () => void {
    return this.#dispatcher.listen('before', onlyFor(action, listener));
  }

  /** Returns stores to their initial state. */
  recycle(...names: readonly string[]): void {
    for (const name of names) {
      const model = this.#models.get(name);
      if (!model) throw new Error(`There is no store named ${name}.`);
      model.recycle();
    }
  }
}

const onlyFor =
  <Reference extends ActionReference>(action: Reference, listener: (payload: PayloadOf<Reference>) => void) =>
  ({ id, payload }: DispatchedAction) => {
    if (id === action.id) listener(payload as PayloadOf<Reference>);
  };

/** The static methods of a store class and of those it extends. */
function gettersOf(Model: object): object {
  const parent = Object.getPrototypeOf(Model);
  if (Model === StoreModel || !parent) return {};
  const { prototype, length, name, ...own } = Object.getOwnPropertyDescriptors(
    Model,
  ) as PropertyDescriptorMap;
  return Object.defineProperties(gettersOf(parent), own);
}

export const appFlux = new AppFlux();
