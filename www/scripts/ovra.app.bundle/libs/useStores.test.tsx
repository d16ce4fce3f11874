/*
 * Checks in a browser when `useStores` draws a component again, with two small stores that are
 * changed through one set of actions. An action carries what its method returns to the bound
 * listeners, which replace the state or change an item in place; the components then select anew.
 * Stores and live objects are shared by all the tests and keep what earlier ones did, so some
 * tests close the open panels first and some rely on frames that are still there.
 */
import { useLayoutEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import { appFlux, StoreModel } from './appFlux';
import { collectReads, isUpToDate } from './flux/reads';
import { isSame, useStores } from './useStores';

const service = new KZWEB2.Service('http://127.0.0.1');
const recorder = new KZWEB2.Server(service);
const device = new KZWEB2.SecurityIntegrationsDevice(recorder, 1);
const door = new KZWEB2.SecurityIntegrationsDeviceSensor(device, 1);
const trigger = new KZWEB2.Trigger(recorder, 1);
/**
 * One list for good, so comparing it with itself can't tell that the door in it has changed.
 */
const doors = [door];

type Named = { name: string };

class FrameActionSet {
  showFrame(panel: string, frame: number) {
    return { panel, frame };
  }

  closePanel(panel: string) {
    return panel;
  }

  rename(item: Named, name: string) {
    return { item, name };
  }

  writeNote(text: string) {
    return text;
  }
}
const FrameActions = appFlux.createActions(FrameActionSet, 'TestFrameActions');

class FrameStoreModel extends StoreModel<{ frames: Record<string, number> }> {
  constructor() {
    super({ frames: {} });
    this.bindListeners({
      onShowFrame: FrameActions.showFrame,
      onClosePanel: FrameActions.closePanel,
      onRename: FrameActions.rename,
    });
  }

  onShowFrame({ panel, frame }: { panel: string; frame: number }) {
    // Builds a new record, so that a state which was read before stays as it was.
    this.setState({ frames: { ...this.state.frames, [panel]: frame } });
  }

  onClosePanel(panel: string) {
    const { [panel]: closed, ...frames } = this.state.frames;
    this.setState({ frames });
  }

  /**
   * Changes the item itself and sets no state: whoever selected the item still holds the same
   * instance, now with another name.
   */
  onRename({ item, name }: { item: Named; name: string }) {
    item.name = name;
  }
}
const FrameStore = appFlux.createStore(FrameStoreModel, 'TestFrameStore');

class NoteStoreModel extends StoreModel<{ text: string }> {
  constructor() {
    super({ text: '' });
    this.bindListeners({ onWriteNote: FrameActions.writeNote });
  }

  onWriteNote(text: string) {
    this.setState({ text });
  }

  static getText(): string {
    return NoteStore.getState().text;
  }
}
const NoteStore = appFlux.createStore(NoteStoreModel, 'TestNoteStore');

function Panel({ id, onDraw }: { id: string; onDraw?: (id: string) => void }) {
  // Makes a new record on every call. The component still rests while the frame is equal, since
  // plain records are compared by what they hold.
  const { frame } = useStores(() => ({ frame: FrameStore.getState().frames[id] ?? 0 }));
  onDraw?.(id);
  return <output>{`${id} ${frame}`}</output>;
}

test('only the component that shows the change is drawn again, and none after it is gone', async () => {
  const onDraw = vi.fn();
  const { container, redraw } = render(
    ['gate', 'yard'].map((id) => <Panel key={id} id={id} onDraw={onDraw} />),
  );
  // Forgets the first drawings, so that only those caused by the action count.
  onDraw.mockClear();

  FrameActions.showFrame('yard', 7);
  await expect.poll(() => container.textContent).toBe('gate 0yard 7');
  expect(onDraw.mock.calls).toEqual([['yard']]);

  // The key stays `gate` while the id changes, so the component that is there must select with its
  // new input.
  redraw(<Panel key="gate" id="yard" onDraw={onDraw} />);
  expect(container.textContent).toBe('yard 7');
  redraw(null);
  onDraw.mockClear();
  // The panel is gone, so nothing may be left that listens to the store.
  FrameActions.showFrame('yard', 8);
  expect(onDraw).not.toHaveBeenCalled();
});

/** Shows a new frame as soon as its panel is drawn, before the panel is bound to it. */
function Camera({ frame }: { frame: number }) {
  useLayoutEffect(() => FrameActions.showFrame('yard', frame), [frame]);
  return null;
}

test('a change that comes while new inputs are being drawn is not missed', async () => {
  const { container, redraw } = render([<Camera key="camera" frame={1} />, <Panel key="panel" id="gate" />]);
  // The panel is drawn with frame 1, which the first camera left for the yard. Then the effect
  // sets frame 2, and the panel must find that out although it was not yet listening for the new
  // id.
  redraw([<Camera key="camera" frame={2} />, <Panel key="panel" id="yard" />]);
  await expect.poll(() => container.textContent).toBe('yard 2');
});

function Frame({ id }: { id: string }) {
  const text = useStores(() => {
    const frame = FrameStore.getState().frames[id];
    // Happens when the store has dropped the panel and `Frames` has not been drawn without it yet.
    if (frame === undefined) throw new Error(`There is no panel ${id}.`);
    return String(frame);
  });
  return <output>{text}</output>;
}

function Frames() {
  const ids = useStores(() => Object.keys(FrameStore.getState().frames));
  return ids.map((id) => <Frame key={id} id={id} />);
}

test('a component whose record is gone may fail to select it, since its parent is about to remove it', async () => {
  for (const id of Object.keys(FrameStore.getState().frames)) FrameActions.closePanel(id);
  FrameActions.showFrame('gate', 1);
  FrameActions.showFrame('yard', 2);
  const { container } = render(<Frames />);
  // The selection for the gate fails now. React takes a failing one for a change and draws again,
  // the parent first, which no longer lists the gate.
  FrameActions.closePanel('gate');
  await expect.poll(() => container.textContent).toBe('2');
});

/** A panel without a frame has no use for the note. */
function Note({ onSelect }: { onSelect: () => void }) {
  const text = useStores(() => {
    onSelect();
    // Reads the note store only while there is a pier, so the set of stores that it depends on
    // changes with the frames.
    return FrameStore.getState().frames.pier === undefined ? '' : NoteStore.getText();
  });
  return <output>{text}</output>;
}

test('a selection follows the stores that it has read last, also those that it came to without a new result', async () => {
  const onSelect = vi.fn();
  const { container } = render(<Note onSelect={onSelect} />);
  onSelect.mockClear();
  // There is no pier yet, so the note was not read and its changes must not even run the
  // selection.
  FrameActions.writeNote('');
  FrameActions.writeNote('unread');
  expect(onSelect).not.toHaveBeenCalled();

  // Makes the note empty again, so that opening the pier gives the same text as before. The
  // selection runs once and its result stays '', but it has now read the note store as well.
  FrameActions.writeNote('');
  FrameActions.showFrame('pier', 1);
  expect(onSelect).toHaveBeenCalledOnce();
  // Arrives only if the new reads were kept in spite of the unchanged result.
  FrameActions.writeNote('Ship ahead');
  await vi.waitFor(() => expect(container.textContent).toBe('Ship ahead'));

  FrameActions.closePanel('pier');
  await vi.waitFor(() => expect(container.textContent).toBe(''));
  // With the pier closed the last selection read the frames alone, so the note must be without
  // effect again.
  onSelect.mockClear();
  FrameActions.writeNote('unread again');
  expect(onSelect).not.toHaveBeenCalled();
});

test('what an inner selection reads is its own, also when it fails', () => {
  const { reads } = collectReads(() => {
    // The inner collection counts the note store for itself; the outer one must not get it.
    expect(collectReads(NoteStore.getText).reads.size).toBe(1);
    const fail = () => {
      throw new Error(NoteStore.getText());
    };
    // A selection that throws must also end its own collection, or the later read of the frame
    // store would be counted in the wrong place.
    expect(() => collectReads(fail)).toThrow();
    FrameStore.getState();
  });
  // That one is the frame store, so a new note leaves these reads up to date and a new frame does
  // not.
  expect(reads.size).toBe(1);
  FrameActions.writeNote('another');
  expect(isUpToDate(reads)).toBe(true);
  FrameActions.showFrame('pier', 2);
  expect(isUpToDate(reads)).toBe(false);
});

function Names({ select }: { select: () => readonly Named[] }) {
  const items = useStores(() => {
    // The live objects are in no store. This read is what ties the component to the store through
    // which they are renamed.
    FrameStore.getState();
    return select();
  });
  return items.map(({ name }) => name).join();
}

// In each case the selection holds the same instance before and after, so `isSame` finds no
// difference. It is drawn again because the default comparison also asks whether something in it
// changes in place.
test.each([
  { what: 'web service', item: service, select: () => [service] },
  { what: 'recorder', item: recorder, select: () => [recorder] },
  { what: 'soft trigger', item: trigger, select: () => [trigger] },
  { what: 'door in a list that stays the same', item: door, select: () => doors },
])('a live object that changes in place is drawn again: a $what', async ({ item, select }) => {
  const { container } = render(<Names select={select} />);
  FrameActions.rename(item, 'North Gate');
  await expect.poll(() => container.textContent).toBe('North Gate');
});

function DoorList({ onDraw }: { onDraw: (count: number) => void }) {
  // Gives the same door once for each open panel, so only the length of the list can differ.
  // `isSame` replaces the default, which would draw again for a door that can change in place.
  const listed = useStores(() => Object.keys(FrameStore.getState().frames).map(() => door), isSame);
  // Has no dependencies, so it reports after every drawing.
  useLayoutEffect(() => onDraw(listed.length));
  return null;
}

test('a list whose rows select for themselves is drawn again for other live objects alone', async () => {
  for (const id of Object.keys(FrameStore.getState().frames)) FrameActions.closePanel(id);
  const onDraw = vi.fn();
  render(<DoorList onDraw={onDraw} />);
  FrameActions.rename(door, 'South Gate');
  FrameActions.showFrame('gate', 1);
  await vi.waitFor(() => expect(onDraw).toHaveBeenCalledWith(1));
  // Length 0 at first and 1 after the frame; a drawing for the renamed door would have added
  // another 0.
  expect(onDraw.mock.calls).toEqual([[0], [1]]);
});

const date = new Date(0);

/**
 * An instance of the same class as the live trigger above, but frozen, so it can't change in
 * place.
 */
const found = Object.freeze(new KZWEB2.Trigger(recorder, 2));

function Found({ onDraw }: { onDraw: (selection: unknown) => void }) {
  onDraw(useStores(() => [found, FrameStore.getState().frames.gate === 5]));
  return null;
}

test('what is frozen is not drawn again', async () => {
  const onDraw = vi.fn();
  render(<Found onDraw={onDraw} />);
  // Frames 3 and 4 leave the flag false and 5 makes it true, so there are two drawings: the first
  // one and that for frame 5.
  for (const frame of [3, 4, 5]) FrameActions.showFrame('gate', frame);
  await expect.poll(() => onDraw.mock.lastCall).toEqual([[found, true]]);
  expect(onDraw).toHaveBeenCalledTimes(2);
});

// The missing member needs a check of names: both records have one key, and reading `a` from the
// other gives `undefined` as well. Dates are not plain records, so two with equal times still
// differ.
test.each([
  { what: 'equal records', one: { a: [1, { b: 2 }] }, other: { a: [1, { b: 2 }] }, same: true },
  { what: 'a missing member', one: { a: undefined }, other: { b: undefined }, same: false },
  { what: 'a shorter list', one: [1, 2], other: [1], same: false },
  { what: 'a list and a record', one: [], other: {}, same: false },
  { what: 'a record and nothing', one: {}, other: null, same: false },
  { what: 'the same instance', one: date, other: date, same: true },
  { what: 'two instances', one: new Date(0), other: new Date(0), same: false },
])('$what: same is $same', ({ one, other, same }) => {
  expect(isSame(one, other)).toBe(same);
});
