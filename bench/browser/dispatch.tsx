import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { appFlux, StoreModel } from '../../www/scripts/ovra.app.bundle/libs/appFlux';
import { useStores } from '../../www/scripts/ovra.app.bundle/libs/useStores';

/** As large as the application: every store follows its own actions, and one of them gets the frames. */
const STORES = 45;
const COMPONENTS = 200;
/** Sixteen panels at fifteen frames a second. */
const DISPATCHES_PER_SECOND = 240;

class FrameActionSet {
  showFrame(panel: number, frame: number) {
    return { panel, frame };
  }

  clearFrames() {
    return {};
  }
}
const FrameActions = appFlux.createActions(FrameActionSet, 'BenchFrameActions');

class FrameStoreModel extends StoreModel<{ frames: readonly number[] }> {
  constructor() {
    super({ frames: Array<number>(COMPONENTS).fill(0) });
    this.bindListeners({ onShowFrame: FrameActions.showFrame });
  }

  onShowFrame({ panel, frame }: { panel: number; frame: number }) {
    this.setState({ frames: this.state.frames.with(panel, frame) });
  }
}
const FrameStore = appFlux.createStore(FrameStoreModel, 'BenchFrameStore');

class OtherStoreModel extends StoreModel<{ cleared: number }> {
  constructor() {
    super({ cleared: 0 });
    this.bindListeners({ onClearFrames: FrameActions.clearFrames });
  }

  onClearFrames() {
    this.setState({ cleared: this.state.cleared + 1 });
  }
}
for (let index = 1; index < STORES; index++) appFlux.createStore(OtherStoreModel, `BenchStore${index}`);

let drawn = 0;

function Panel({ id }: { id: number }) {
  const { frame } = useStores([FrameStore], () => ({ frame: FrameStore.getState().frames[id] }));
  drawn += 1;
  return <output>{frame}</output>;
}

/** How many components one change draws, on average over a second of frames. */
export async function dispatchForASecond(): Promise<{ drawnPerDispatch: number; seconds: number }> {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const ids = Array.from({ length: COMPONENTS }, (_, id) => id);
  flushSync(() => root.render(ids.map((id) => <Panel key={id} id={id} />)));
  drawn = 0;

  const start = performance.now();
  let dispatched = 0;
  while (dispatched < DISPATCHES_PER_SECOND) {
    await new Promise((resolve) => setTimeout(resolve, 0));
    const due = ((performance.now() - start) / 1000) * DISPATCHES_PER_SECOND;
    // One dispatch for each turn of the event loop, as frames arrive one by one.
    if (dispatched < due) FrameActions.showFrame(dispatched % 16, ++dispatched);
  }
  await new Promise((resolve) => setTimeout(resolve, 0));
  const seconds = (performance.now() - start) / 1000;
  root.unmount();
  return { drawnPerDispatch: drawn / dispatched, seconds };
}
