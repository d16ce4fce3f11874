/*
 * These tests run followers against three small stores and the state container, and check which
 * changes call a follower again. One action set feeds the stores: each action method returns its
 * payload, and the store bound to that action puts it into its state. A follower records what it
 * reads, and the tests ask for those records after each step. The stores are shared by the tests
 * here, so what one test leaves in them is still there for the next.
 */
import { expect, onTestFinished, test } from 'vitest';
import { stateContainer } from '../stores/container';
import { filterList, getListFilter } from '../stores/container/list';
import { appFlux, StoreModel } from './appFlux';
import { followStores } from './followStores';

class GateActionSet {
  openGate(isOpen: boolean) {
    return isOpen;
  }

  writeNote(text: string) {
    return text;
  }

  countVisitor() {
    return true;
  }
}
const GateActions = appFlux.createActions(GateActionSet, 'FollowedGateActions');

class GateStoreModel extends StoreModel<{ isOpen: boolean }> {
  constructor() {
    super({ isOpen: false });
    this.bindListeners({ onOpenGate: GateActions.openGate });
  }

  onOpenGate(isOpen: boolean) {
    this.setState({ isOpen });
  }
}
const GateStore = appFlux.createStore(GateStoreModel, 'FollowedGateStore');

class NoteStoreModel extends StoreModel<{ text: string }> {
  constructor() {
    super({ text: '' });
    this.bindListeners({ onWriteNote: GateActions.writeNote });
  }

  onWriteNote(text: string) {
    this.setState({ text });
  }
}
const NoteStore = appFlux.createStore(NoteStoreModel, 'FollowedNoteStore');

class VisitorStoreModel extends StoreModel<{ visitors: number; lastNote: string }> {
  constructor() {
    super({ visitors: 0, lastNote: '' });
    this.bindListeners({ onCountVisitor: GateActions.countVisitor });
  }

  onCountVisitor() {
    // Reads another store while handling an action, so that a test can show that this read isn't
    // counted as the follower's own.
    this.setState({ visitors: this.state.visitors + 1, lastNote: NoteStore.getState().text });
  }
}
const VisitorStore = appFlux.createStore(VisitorStoreModel, 'FollowedVisitorStore');

/** Follows until the test ends, and tells what each call has read since the last question. */
function watch(read: () => unknown): () => Promise<unknown[]> {
  const results: unknown[] = [];
  onTestFinished(followStores(() => void results.push(read())));
  return async () => {
    // The follower's microtask was queued by the actions before this one, so it has run by the
    // time this continues.
    await Promise.resolve(); // a follower is called in a microtask
    return results.splice(0);
  };
}

test('a follower hears of what it has read the last time, and of nothing else', async () => {
  const getNews = watch(() => (GateStore.getState().isOpen ? NoteStore.getState().text : 'closed'));
  expect(await getNews()).toEqual(['closed']);
  GateActions.writeNote('unread');
  expect(await getNews()).toEqual([]);
  GateActions.openGate(true);
  // Both actions come before the follower's microtask, so it runs once and sees the open gate
  // together with the new note: one result, not two.
  GateActions.writeNote('Back at noon');
  expect(await getNews()).toEqual(['Back at noon']);
  GateActions.writeNote('Back at one');
  expect(await getNews()).toEqual(['Back at one']);
  GateActions.openGate(false);
  expect(await getNews()).toEqual(['closed']);
  // The subscription still listens to the note store, but the last run read only the gate, whose
  // state is unchanged, so no run is queued.
  GateActions.writeNote('unread again');
  expect(await getNews()).toEqual([]);
});

test('a follower may fire actions: it hears of what they change, but not of what the stores read to handle them', async () => {
  const getNews = watch(() => {
    const { visitors } = VisitorStore.getState();
    if (visitors < 3) GateActions.countVisitor();
    return visitors;
  });
  // Each run counts one more visitor and so causes the next, until it reads 3. A poll empties the
  // results, which may hold several numbers.
  await expect.poll(getNews).toContain(3);
  GateActions.writeNote('unread');
  expect(await getNews()).toEqual([]);
});

test('a follower hears of the state container, too', async () => {
  const getNews = watch(() => getListFilter(stateContainer.getState(), 'followed'));
  expect(await getNews()).toEqual(['']);
  stateContainer.dispatch(filterList('followed', 'gate'));
  expect(await getNews()).toEqual(['gate']);
});
