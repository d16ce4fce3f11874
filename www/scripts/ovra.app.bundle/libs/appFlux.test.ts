/*
 * Runs the flux layer end to end with one action set and two small stores, which share the
 * dispatcher of `appFlux`. An action's return value is the payload that the bound handlers get,
 * and a store then announces its change to whoever listens. The stores live as long as the module,
 * so each test starts from a door store that the previous one has reset, while the lamp store
 * keeps its last state.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { appFlux, StoreModel } from './appFlux';

type Door = { id: number; name: string };
type DoorState = { doors: Door[]; opened: readonly number[] };

/** No lamp is lit for this door. */
const STUCK = 13;

class DoorActionSet {
  openDoor(id: number) {
    return id;
  }

  fetchDoorsSuccess(doors: Door[]) {
    return { doors };
  }

  restoreDoors(state: DoorState) {
    return state;
  }

  knock() {}

  /**
   * Returns an object although there is nothing to tell: an action that returns undefined is not
   * dispatched, and the store would not be reset.
   */
  resetDoors() {
    return {};
  }
}
const DoorActions = appFlux.createActions(DoorActionSet, 'DoorActions');

/** Made before the store it waits for, which would else handle an action later. */
class LampStoreModel extends StoreModel<{ lit: number }> {
  constructor() {
    super({ lit: 0 });
    this.bindListeners({ onOpenDoor: DoorActions.openDoor });
  }

  onOpenDoor(id: number) {
    // Thrown before any state is set, so `lit` keeps its former value.
    if (id === STUCK) throw new Error('The door is stuck.');
    // This store was made first and would be served first. Without the wait it would count the
    // doors from before the action: 0 instead of 1 after the first opening.
    this.waitFor(DoorStore);
    this.setState({ lit: DoorStore.getOpened().length });
  }
}
const LampStore = appFlux.createStore(LampStoreModel, 'LampStore');

class DoorStoreModel extends StoreModel<DoorState> {
  constructor() {
    super({ doors: [], opened: [] });
    this.bindListeners({
      onOpenDoor: DoorActions.openDoor,
      onFetchDoorsSuccess: DoorActions.fetchDoorsSuccess,
      onRestoreDoors: DoorActions.restoreDoors,
      onResetDoors: DoorActions.resetDoors,
    });
  }

  onOpenDoor(id: number) {
    this.setState({ opened: [...this.state.opened, id] });
    // The new state is kept, only the announcement is left out.
    if (id < 0) this.changeSilently();
  }

  onFetchDoorsSuccess({ doors }: { doors: Door[] }) {
    if (doors.length === 0) return this.preventChange();
    this.setState({ doors });
  }

  /**
   * Updates in two steps within one dispatch. With an empty list the second step calls
   * preventChange, yet the `opened` set before it stays and is announced.
   */
  onRestoreDoors({ doors, opened }: DoorState) {
    this.setState({ opened });
    this.onFetchDoorsSuccess({ doors });
  }

  onResetDoors() {
    appFlux.recycle('DoorStore');
  }

  /**
   * Becomes a method of the store itself. It names DoorStore instead of using `this`, so it can be
   * handed on unbound, as to expect.poll.
   */
  static getOpened(): readonly number[] {
    return DoorStore.getState().opened;
  }
}
const DoorStore = appFlux.createStore(DoorStoreModel, 'DoorStore');

afterEach(() => DoorActions.resetDoors());

test('an action has an id and a constant, and what does not exist does not compile', () => {
  expect(DoorActions.fetchDoorsSuccess.id).toBe('DoorActions.fetchDoorsSuccess');
  expect(DoorActions.FETCH_DOORS_SUCCESS).toBe(DoorActions.fetchDoorsSuccess.id);
  // The misspelt action is refused twice: by the compiler, and at run time because undefined can't
  // be called.
  expect(() => {
    // @ts-expect-error a misspelt action
    DoorActions.opnDoor(1);
  }).toThrow();

  // Only the compiler looks at this class, which is never constructed. An expected error that no
  // longer occurs is itself a compile error.
  class WrongStoreModel extends StoreModel<object> {
    constructor() {
      super({});
      // @ts-expect-error a handler that does not exist
      this.bindListeners({ onOpnDoor: DoorActions.openDoor });
      // @ts-expect-error a handler that takes another payload
      this.bindListeners({ onOpenDoor: DoorActions.fetchDoorsSuccess });
      // @ts-expect-error an action that returns nothing, and so is never dispatched
      this.bindListeners({ onOpenDoor: DoorActions.knock });
    }

    onOpenDoor(_id: number) {}
  }
  void WrongStoreModel;
});

test('a change is announced once per dispatch, and not at all when the handler wants that or has nothing to set', () => {
  const onChange = vi.fn();
  DoorStore.listen(onChange);

  DoorActions.openDoor(1);
  expect(onChange).toHaveBeenCalledTimes(1);

  // Three calls without an announcement, for different reasons: a silent change, a prevented one,
  // and an action that is never dispatched. Only the first leaves a trace in the state, the -1.
  DoorActions.openDoor(-1);
  DoorActions.fetchDoorsSuccess([]);
  DoorActions.knock();
  expect(onChange).toHaveBeenCalledTimes(1);
  expect(DoorStore.getOpened()).toEqual([1, -1]);

  DoorActions.resetDoors();
  expect(onChange).toHaveBeenCalledTimes(2);
  expect(onChange).toHaveBeenLastCalledWith({ doors: [], opened: [] });
  DoorStore.unlisten(onChange);
});

test('a handler that updates twice is announced when either brings something new', () => {
  const onChange = vi.fn();
  const unsubscribe = DoorStore.listen(onChange);
  const before = DoorStore.getState();
  const [doors, opened] = [[{ id: 1, name: 'Gate' }], [1]];

  // Five restores give three announcements. The first and the fourth bring nothing new; the last
  // empties `opened` but leaves `doors`, since an empty list is prevented.
  for (const restored of [before, { ...before, doors }, { doors, opened }, { doors, opened }, before]) {
    DoorActions.restoreDoors(restored);
  }
  expect(onChange.mock.calls).toEqual([[{ ...before, doors }], [{ doors, opened }], [{ doors, opened: [] }]]);
  unsubscribe();
});

test('unsubscribing removes every subscription of that callback, and no other', () => {
  const [twice, other] = [vi.fn(), vi.fn()];
  const unsubscribe = DoorStore.listen(twice);
  const unsubscribeOther = DoorStore.listen(other);
  DoorStore.listen(twice);

  unsubscribe();
  unsubscribe();
  // Another function, though it calls `other`, so it removes nothing.
  DoorStore.unlisten(() => other());
  DoorActions.openDoor(1);

  expect(twice).not.toHaveBeenCalled();
  expect(other).toHaveBeenCalledTimes(1);
  unsubscribeOther();
  expect(() => DoorStore.listen(undefined as never)).toThrow(new TypeError('listen expects a function'));
});

test('a callback that is unsubscribed while a change is announced is not called any more', () => {
  const late = vi.fn();
  const unsubscribeFirst = DoorStore.listen(() => DoorStore.unlisten(late));
  DoorStore.listen(late);
  DoorActions.openDoor(1);
  expect(late).not.toHaveBeenCalled();
  unsubscribeFirst();
});

test('an action fired during a dispatch is refused, and its deferred form runs afterwards, in order', async () => {
  const unsubscribe = DoorStore.listen(({ opened }) => {
    // Ends the round for the deferred actions; without it each of them would defer two more.
    if (opened.length > 1) return;
    DoorActions.openDoor.defer(2);
    DoorActions.openDoor.defer(3);
    // Throws, and the error reaches the caller of openDoor(1). The two deferred calls are already
    // queued by then, and 4 is never stored.
    DoorActions.openDoor(4);
  });
  expect(() => DoorActions.openDoor(1)).toThrow('DoorActions.openDoor was fired while');
  expect(DoorStore.getOpened()).toEqual([1]);
  await expect.poll(DoorStore.getOpened).toEqual([1, 2, 3]);
  unsubscribe();
});

// Browsers delay deeply nested timers by at least 4 ms, but not a message. If deferring relied on
// a plain timer, the 2 deferred from the message handler could overtake the 1 deferred eight
// timers deep.
test('deferred calls keep their order, also when the first one was made in a long chain of timers', async () => {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => DoorActions.openDoor.defer(2);
  const deferAfter = (timers: number) => {
    if (timers > 0) return void setTimeout(() => deferAfter(timers - 1));
    DoorActions.openDoor.defer(1);
    port2.postMessage(null);
  };
  deferAfter(8);
  // Waits for the number only, so that a wrong order fails in the next line and shows itself.
  await expect.poll(DoorStore.getOpened).toHaveLength(2);
  expect(DoorStore.getOpened()).toEqual([1, 2]);
  port1.close();
});

test('whoever listens to an action hears of it before or after the stores, until it unsubscribes', () => {
  const heard: unknown[] = [];
  // Keeping the array itself is enough, since the store replaces it and never adds to it.
  const hear = (id: number) => heard.push([id, DoorStore.getOpened()]);
  const unsubscribes = [
    appFlux.listenTo(DoorActions.openDoor, hear),
    appFlux.listenBefore(DoorActions.openDoor, hear),
  ];
  DoorActions.openDoor(1);
  // Another action of the same set, which neither listener may hear.
  DoorActions.resetDoors();
  for (const unsubscribe of unsubscribes) unsubscribe();
  DoorActions.openDoor(2);
  expect(heard).toEqual([
    [1, []],
    [1, [1]],
  ]);
});

test('a store can let another one handle the action first', () => {
  DoorActions.openDoor(1);
  expect(LampStore.getState()).toEqual({ lit: 1 });
});

test('what fails keeps neither the other stores nor the other subscribers from an action, and is told', () => {
  const onChange = vi.fn();
  const unsubscribes = [
    DoorStore.listen(() => {
      throw new Error('The bell is broken.');
    }),
    DoorStore.listen(onChange),
  ];
  expect(() => DoorActions.openDoor(1)).toThrow('broken');
  expect(LampStore.getState()).toEqual({ lit: 1 });

  // Here a store and a subscriber both fail. One error carries both messages, each on its own
  // line, the store's first.
  expect(() => DoorActions.openDoor(STUCK)).toThrow(/stuck.*\n.*broken/);
  expect(DoorStore.getOpened()).toEqual([1, STUCK]);
  expect(onChange).toHaveBeenCalledTimes(2);
  for (const unsubscribe of unsubscribes) unsubscribe();
});

test('a name that is taken is refused', () => {
  expect(() => appFlux.createActions(DoorActionSet, 'DoorActions')).toThrow('DoorActions');
  // createStore registers a model only after it has been attached, so the refusal leaves the first
  // DoorStore in place for recycling.
  expect(() => appFlux.createStore(LampStoreModel, 'DoorStore')).toThrow('DoorStore');
});

test('a store with a handler that no action is bound to is refused', () => {
  class ForgetfulStoreModel extends StoreModel<object> {
    constructor() {
      super({});
    }
    onOpenDoor() {}
  }
  // The handler is inherited here, so a check of the class's own methods alone would miss it.
  const Model = class extends ForgetfulStoreModel {};
  expect(() => appFlux.createStore(Model, 'ForgetfulStore')).toThrow('onOpenDoor');
});
