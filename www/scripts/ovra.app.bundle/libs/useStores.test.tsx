import { expect, test, vi } from 'vitest';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import { appFlux, StoreModel } from './appFlux';
import { isSame, useStores } from './useStores';

class FrameActionSet {
  showFrame(panel: string, frame: number) {
    return { panel, frame };
  }
}
const FrameActions = appFlux.createActions(FrameActionSet, 'TestFrameActions');

class FrameStoreModel extends StoreModel<{ frames: Record<string, number> }> {
  constructor() {
    super({ frames: {} });
    this.bindListeners({ onShowFrame: FrameActions.showFrame });
  }

  onShowFrame({ panel, frame }: { panel: string; frame: number }) {
    this.setState({ frames: { ...this.state.frames, [panel]: frame } });
  }
}
const FrameStore = appFlux.createStore(FrameStoreModel, 'TestFrameStore');

function Panel({ id, onDraw }: { id: string; onDraw: (id: string) => void }) {
  const { frame } = useStores([FrameStore], () => ({ frame: FrameStore.getState().frames[id] ?? 0 }));
  onDraw(id);
  return <output>{`${id} ${frame}`}</output>;
}

test('only the component that shows the change is drawn again, and none after it is gone', async () => {
  const onDraw = vi.fn();
  const { container, redraw } = render(
    ['gate', 'yard'].map((id) => <Panel key={id} id={id} onDraw={onDraw} />),
  );
  onDraw.mockClear();

  FrameActions.showFrame('yard', 7);
  await vi.waitFor(() => expect(container.textContent).toBe('gate 0yard 7'));
  expect(onDraw.mock.calls).toEqual([['yard']]);

  redraw(<Panel key="gate" id="yard" onDraw={onDraw} />);
  expect(container.textContent).toBe('yard 7');
  redraw(null);
  onDraw.mockClear();
  FrameActions.showFrame('yard', 8);
  expect(onDraw).not.toHaveBeenCalled();
});

const service = new KZWEB2.Service('http://127.0.0.1');
const date = new Date(0);

test.each([
  { what: 'equal records', one: { a: [1, { b: 2 }] }, other: { a: [1, { b: 2 }] }, same: true },
  { what: 'a missing member', one: { a: undefined }, other: { b: undefined }, same: false },
  { what: 'a shorter list', one: [1, 2], other: [1], same: false },
  { what: 'a list and a record', one: [], other: {}, same: false },
  { what: 'a record and nothing', one: {}, other: null, same: false },
  { what: 'the same instance', one: date, other: date, same: true },
  { what: 'two instances', one: new Date(0), other: new Date(0), same: false },
  { what: 'a live object, which changes in place', one: { service }, other: { service }, same: false },
])('$what: same is $same', ({ one, other, same }) => {
  expect(isSame(one, other)).toBe(same);
});
