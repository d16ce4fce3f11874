/*
 * Turns maps of reducing functions into reducers with matching action creators, and keeps the
 * state that they make. An action goes from `dispatch` through the combined reducer to every
 * slice, and each looks up its type in a map of its own. Identity carries the news of a change: a
 * slice that ends up equal keeps its record, the combined state then keeps its own, and the store
 * calls its listeners only for another record.
 */
import { isEqual, mapValues } from 'es-toolkit';

/*
 * A state container that is made of slices. Each function does what that of the same name does in Redux Toolkit, for which
 * every start would have to load 9 KB more.
 */

export type UnknownAction = { readonly type: string; readonly payload?: unknown };
export type PayloadAction<Payload> = { readonly type: string; readonly payload: Payload };

type Creator<Args extends readonly unknown[], Payload> = {
  (...args: Args): PayloadAction<Payload>;
  readonly type: string;
  /**
   * Compares the type alone; the payload is not looked at.
   */
  match(action: UnknownAction): action is PayloadAction<Payload>;
};
/**
 * A payload of unknown type means a creator without arguments, while `PlainCreator<string>` takes
 * one string.
 */
type PlainCreator<Payload> = Creator<unknown extends Payload ? [] : [payload: Payload], Payload>;

type Draft<State> = { -readonly [Name in keyof State]: Draft<State[Name]> };
/** Gives the new state, or writes it into the one that it is given. */
type Reduce<State, Action> = (state: Draft<State>, action: Action) => State | Draft<State> | undefined;
type Prepare = (...args: never) => { payload: unknown };
/**
 * The action is `never` so that cases with different payloads all fit into one record.
 */
type Case<State> = Reduce<State, never> | { prepare: Prepare; reducer: Reduce<State, never> };

/**
 * The form with `prepare` comes first, as its arguments are those of the creator. A function that
 * takes no action leaves the payload unknown, and so gets a creator without arguments.
 */
type CreatorOf<Known> = Known extends { prepare: (...args: infer Args) => { payload: infer Payload } }
  ? Creator<Args, Payload>
  : Known extends (state: never, action: PayloadAction<infer Payload>) => unknown
    ? PlainCreator<Payload>
    : never;

type Reducer<State> = (state: State | undefined, action: UnknownAction) => State;
type SliceOptions<State, Cases> = {
  name: string;
  initialState: State;
  reducers: Cases;
  /** What the slice makes of the actions of others. */
  extraReducers?: (builder: {
    addCase<Payload>(
      creator: Creator<never, Payload>,
      reduce: Reduce<State, PayloadAction<Payload>>,
    ): unknown;
  }) => unknown;
};

function createCreator(type: string, prepare: Prepare = (payload) => ({ payload })) {
  const create = (...args: never) => ({ type, ...prepare(...args) });
  return Object.assign(create, { type, match: (action: UnknownAction) => action.type === type });
}

export const createAction = <Payload = unknown>(type: string): PlainCreator<Payload> =>
  createCreator(type) as PlainCreator<Payload>;

export function createSlice<State, Cases extends Record<string, Case<State>>>({
  name,
  initialState,
  reducers,
  extraReducers,
}: SliceOptions<State, Cases>) {
  const reduces = new Map<string, Reduce<State, never>>();
  const actions = mapValues(reducers, (known: Case<State>, action) => {
    // A plain function leaves `prepare` undefined, which makes `createCreator` use its default:
    // the first argument becomes the payload.
    const { prepare, reducer } = typeof known === 'function' ? { reducer: known } : known;
    const creator = createCreator(`${name}/${String(action)}`, prepare);
    reduces.set(creator.type, reducer);
    return creator;
  });
  // Runs at once, so a slice whose actions are followed must have been created before. A type that
  // is registered twice keeps the later function.
  extraReducers?.({ addCase: ({ type }, reduce) => reduces.set(type, reduce) });

  const reducer: Reducer<State> = (state = initialState, action) => {
    const reduce = reduces.get(action.type);
    // An action that is not for this slice costs no clone and keeps the record.
    if (!reduce) return state;
    // The function may write into its draft, so it gets a deep copy. The state must therefore be
    // plain data: `structuredClone` throws on functions and drops the prototype of class
    // instances.
    const draft = structuredClone(state) as Draft<State>;
    // `null` counts as no result too, so a function can't set a whole slice to `null` by returning
    // it.
    const next = (reduce(draft, action as never) ?? draft) as State;
    return isEqual(next, state) ? state : next; // whoever follows the state compares records
  };
  return { reducer, actions: actions as unknown as { [Name in keyof Cases]: CreatorOf<Cases[Name]> } };
}

/** Gives the very same record when no slice has changed. */
export function combineReducers<State extends object>(
  slices: {
    [Name in keyof State]: Reducer<State[Name]>;
  },
): Reducer<State> {
  return (state, action) => {
    // Without a state yet, each slice gets `undefined` and begins with its initial state.
    const next = mapValues(slices, (reduce, name) => reduce(state?.[name], action)) as State;
    return state && Object.entries(next).every(([name, slice]) => slice === state[name as keyof State])
      ? state
      : next;
  };
}

/** An action that does more than change the state. */
export type ThunkAction<Result, State, Extra, Action> = (
  dispatch: Dispatch<State, Extra, Action>,
  getState: () => State,
) => Result;
type Dispatch<State, Extra, Action> = {
  <Result>(thunk: ThunkAction<Result, State, Extra, Action>): Result;
  (action: Action): void;
};

/** Developers' tools can't look into it. */
export function configureStore<State>({ reducer }: { reducer: Reducer<State>; devTools: false }) {
  let state = reducer(undefined, { type: 'start' });
  const listeners = new Set<() => void>();
  const getState = () => state;

  function dispatch<Result>(action: UnknownAction | ThunkAction<Result, State, undefined, UnknownAction>) {
    // A function gets this same `dispatch`, so it can dispatch further functions, and its result
    // goes back to the caller.
    if (typeof action === 'function') return action(dispatch as Store['dispatch'], getState);
    const before = state;
    // The state is replaced before the listeners run, so `getState` gives them the new one.
    state = reducer(state, action);
    if (state !== before) for (const listener of listeners) listener();
    return undefined;
  }
  type Store = { dispatch: Dispatch<State, undefined, UnknownAction> };
  return {
    getState,
    dispatch: dispatch as Store['dispatch'],
    // The listeners are a set: a function that is added twice is called once, and the first
    // removal ends it.
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
