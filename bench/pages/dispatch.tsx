import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { appFlux, StoreModel } from '../../www/scripts/ovra.app.bundle/libs/appFlux';
import { useStores } from '../../www/scripts/ovra.app.bundle/libs/useStores';

/** As large as the application: every store follows its own actions, and one of them gets the frames. */
const STORES = 45;
const COMPONENTS = 200;
const PANELS = 16;
/** Fifteen frames a second in each panel. */
const DISPATCHES_PER_SECOND = PANELS * 15;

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
  const { frame } = useStores(() => ({ frame: FrameStore.getState().frames[id] }));
  drawn += 1;
  return <output>{frame}</output>;
}

/** Mounts the components, of which each shows the frames of one panel. */
export function mountPanels(): void {
  const ids = Array.from({ length: COMPONENTS }, (_, id) => id);
  const root = createRoot(document.body.appendChild(document.createElement('main')));
  flushSync(() => root.render(ids.map((id) => <Panel key={id} id={id} />)));
}

/** Shows frames for about a second; tells how many components one change draws, on average. */
export async function showFrames(): Promise<{ drawnPerDispatch: number; seconds: number }> {
  drawn = 0;
  const seconds = await repeat((count) => FrameActions.showFrame(count % PANELS, Math.random()));
  return { drawnPerDispatch: drawn / DISPATCHES_PER_SECOND, seconds };
}

/** The same changes without any layer between: what the browser itself needs to show them. */
export async function writeTexts(): Promise<{ seconds: number }> {
  const texts = [...document.querySelectorAll('output')].map(({ firstChild }) => firstChild);
  const seconds = await repeat((count) => {
    const text = texts[count % PANELS];
    if (text) text.nodeValue = String(Math.random());
  });
  return { seconds };
}

/** Makes as many changes as a second has frames, each in a turn of the event loop of its own, as frames arrive. */
async function repeat(change: (count: number) => void): Promise<number> {
  const start = performance.now();
  const getSeconds = () => (performance.now() - start) / 1000;
  let made = 0;
  while (made < DISPATCHES_PER_SECOND) {
    await new Promise((resolve) => setTimeout(resolve, 0));
    if (made >= getSeconds() * DISPATCHES_PER_SECOND) continue;
    made += 1;
    change(made);
  }
  await new Promise((resolve) => setTimeout(resolve, 0));
  return getSeconds();
}
