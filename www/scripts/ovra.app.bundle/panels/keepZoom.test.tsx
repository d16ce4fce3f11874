/*
 * Renders real panels in a browser and checks that the enlarged region follows a panel from the
 * square it has in focus to its wide shape in the layout. Each test chooses a region in focus,
 * ends the focus and polls the store until the region has been fitted. Focus ends either while the
 * panels are mounted, so that their change of size is seen, or while they are unmounted, so that
 * the next ones must fit the region from what the store holds.
 */
import { RendererContextWrapper, type ROI } from '@brinmoor/renderer';
import { flushSync } from 'react-dom';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../test/browser/addService';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { connectRecorder, listRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import FrameActions from '../actions/FrameActions';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import { useStores } from '../libs/useStores';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import PanelStore from '../stores/PanelStore';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { LivePanelGroup } from './LivePanelGroup';
import { preloadZoom } from './useZoom';

const id = 'live';

beforeAll(preloadZoom);
// The stores outlive a test, and all the cases use slot 0 of the same group, so a region or focus
// left behind would count for the next.
beforeEach(() => ApplicationActions.resetAllData());

const frame = { width: 800, height: 400, drawOn() {}, moveTo() {} };

/** Four panels that are twice as wide as high, of which one in focus is a square. */
function Panels() {
  // Without focus each of the four panels gets 300 x 150 pixels; the expanded one gets 600 x 600.
  const focus = useStores(() => PanelStore.getFocusCamera(id)?.slot);
  return (
    <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
      <div style={{ width: 600, height: focus === undefined ? 300 : 600 }}>
        <LivePanelGroup id={id} expandedPanel={focus} />
      </div>
    </RendererContextWrapper>
  );
}

const getRoi = () => PanelStore.getRoiForSlot(id, 0);
/**
 * Regions are in ten-thousandths of the panel, bars included, so 5000 x 5000 is an enlargement to
 * twice the size.
 */
const region = (left: number, top: number): ROI => ({ left, top, width: 5000, height: 5000 });

test('what was enlarged in focus is what the panel shows afterwards, also when the page was left meanwhile', async () => {
  const { camera } = connectRecorder();
  const item = camera(0);
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [{ camera: item, slot: 0 }] });
  const focus = () => PanelActions.setFocusCamera({ groupId: id, camera: item, slot: 0 });
  const endFocus = () => PanelActions.setFocusCamera({ groupId: id });

  focus();
  const { unmount } = render(<Panels />);
  FrameActions.setFrame({ id, slot: 0, item, frame, time: new Date() });
  // In the square the picture covers 2500 to 7500 from the top. The middle of this region, 1250 +
  // 2500 = 3750, is thus a quarter down the picture. In the wide panel, which the picture fills,
  // that middle is at 2500, so the top becomes 0.
  flushSync(() => PanelActions.setPanelRoi({ id, slot: 0, roi: region(2500, 1250) })); // its upper half is a bar
  endFocus();
  // Polled, since a `ResizeObserver` reports only after the layout has changed.
  await expect.poll(getRoi).toEqual(region(2500, 0));
  focus();
  // The region comes back exactly, which shows that the chosen one is kept beside the fitted one.
  await expect.poll(getRoi).toEqual(region(2500, 1250));

  unmount();
  // No panel is mounted now, so nothing observes this change of shape.
  endFocus();
  render(<Panels />);
  await expect.poll(getRoi).toEqual(region(2500, 0));
});

test.each<{ what: string; happen: (server: KZWEB2.Server) => KZWEB2.Service }>([
  {
    what: 'a restart',
    happen: ({ service }) => {
      // Taken before the run is forgotten, and passed through JSON so that only what can be stored
      // survives.
      const stored = JSON.parse(JSON.stringify(PanelStore.toStorageData()));
      forgetRun();
      PanelActions.loadStorageData(stored);
      return addService('http://gate.example', { slug: service.slug });
    },
  },
  {
    what: 'another log-in',
    happen: (server) => {
      ServerActions.performLogout(server, ServerLoginTypes.none);
      return server.service;
    },
  },
])('what was enlarged in focus is what a smaller panel shows after $what', async ({ happen }) => {
  const { camera, server } = connectRecorder();
  const item = camera(0);
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [{ camera: item, slot: 0 }] });
  PanelActions.setFocusCamera({ groupId: id, camera: item, slot: 0 });
  const { unmount } = render(<Panels />);
  FrameActions.setFrame({ id, slot: 0, item, frame, time: new Date() });
  const panel = page.getByRole('button', { name: item.name }).element();
  const { x, y, width, height } = panel.getBoundingClientRect();
  const upperEdge = { clientX: x + width / 2, clientY: y + height / 4 }; // above it is a bar
  panel.dispatchEvent(new WheelEvent('wheel', { ...upperEdge, deltaY: -2000, cancelable: true }));
  // The point under the wheel stays where it is: 5000 - 500 = 4500 from the left and 2500 - 250 =
  // 2250 from the top.
  const tenfold = { left: 4500, width: 1000, height: 1000 };
  await expect.poll(getRoi).toEqual({ ...tenfold, top: 2250 });

  unmount();
  PanelActions.setFocusCamera({ groupId: id });
  listRecorder(happen(server));
  render(<Panels />);
  // The middle, 2250 + 500 = 2750, is a twentieth down the picture. In the wide panel that is 500
  // from the top, less half the height of 1000.
  await expect.poll(getRoi).toEqual({ ...tenfold, top: 0 });
});
