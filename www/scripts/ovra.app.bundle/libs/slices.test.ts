/*
 * Checks the slices through a whole store: an action goes through the combined reducer into both
 * slices, and the state and the calls of a listener are compared afterwards. The `count` slice has
 * no actions of its own and follows one of `doors`. Each test builds its own store, so no state
 * passes from one test to the other.
 */
import { expect, test, vi } from 'vitest';
import { combineReducers, configureStore, createSlice, type PayloadAction } from './slices';

type Door = { name: string; cards: readonly string[] };

const doors = createSlice({
  name: 'doors',
  initialState: [{ name: 'Gate', cards: ['4711'] }] as readonly Door[],
  reducers: {
    // Writes into the draft and returns nothing, so the reducer takes the draft itself as the next
    // state.
    renamed(state, { payload }: PayloadAction<string>) {
      for (const door of state) door.name = payload;
    },
    cardAdded: {
      prepare: (name: string, card: string) => ({ payload: { name, card } }),
      reducer: (state, { payload: { name, card } }: PayloadAction<{ name: string; card: string }>) =>
        state.map((door) => (door.name === name ? { ...door, cards: [...door.cards, card] } : door)),
    },
    // An empty list is not nullish, so it replaces the draft.
    emptied: () => [],
  },
});
const count = createSlice({
  name: 'count',
  initialState: { changes: 0 },
  reducers: {},
  extraReducers: (builder) =>
    builder.addCase(doors.actions.cardAdded, (state) => {
      state.changes += 1;
    }),
});

const { renamed, cardAdded, emptied } = doors.actions;
const createStore = () =>
  configureStore({
    reducer: combineReducers({ doors: doors.reducer, count: count.reducer }),
    devTools: false,
  });

test('a change makes new records, and tells those who follow; what stays equal keeps its record', () => {
  const store = createStore();
  const onChange = vi.fn();
  const unsubscribe = store.subscribe(onChange);
  const first = store.getState();

  store.dispatch(renamed('Gate'));
  // The gate has this name already: the draft equals the state, so the old record stays and nobody
  // is told.
  expect(store.getState()).toBe(first);
  expect(onChange).not.toHaveBeenCalled();

  store.dispatch(renamed('Old Mill'));
  const second = store.getState();
  expect(second).toEqual({ doors: [{ name: 'Old Mill', cards: ['4711'] }], count: { changes: 0 } });
  expect(second.count).toBe(first.count);
  // The reducer wrote into a clone, so a state that was read earlier keeps its name.
  expect(first.doors[0]?.name).toBe('Gate');
  expect(onChange).toHaveBeenCalledTimes(1);

  unsubscribe();
  store.dispatch(emptied());
  expect(store.getState().doors).toEqual([]);
  expect(onChange).toHaveBeenCalledTimes(1);
});

test('a slice follows the actions of another, and a function sees the state that it has changed', () => {
  const store = createStore();
  const changes = store.dispatch((dispatch, getState) => {
    dispatch(cardAdded('Gate', '0815'));
    return getState().count.changes;
  });
  expect(changes).toBe(1);
  expect(store.getState().doors).toEqual([{ name: 'Gate', cards: ['4711', '0815'] }]);
});
