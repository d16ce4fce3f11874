import { followPress, NOTCH, pixelsOf } from '@brinmoor/presses';
import { type ROI, ROI_SCALING_MAX } from '@brinmoor/renderer';
import { clamp } from 'es-toolkit';
import { hasHeld, hasMoved } from '../common/gestures/followFinger';
import { ignoreFinger } from '../common/gestures/watchGestures';
import { isTextField } from '../common/inputs/softKeyboard';
import { isSame } from '../libs/useStores';
import { isRoiActive } from '../libs/video/PanelGroupUtils';
import { type Point, panRoi, pinchRoi } from '../libs/video/zoomRoi';
import { isLayerOpen } from '../modals/openLayers';

const WHOLE_PICTURE: ROI = { left: 0, top: 0, width: ROI_SCALING_MAX, height: ROI_SCALING_MAX };

/** A picture of any size, for what doesn't depend on pixels. */
const UNIT = { left: 0, top: 0, width: 1, height: 1 };
const MIDDLE: Point = { x: 0.5, y: 0.5 };
const zoomBy = (scale: number) => (roi: ROI) => pinchRoi(roi, { scale, from: MIDDLE, to: MIDDLE }, UNIT);
const moveBy = (x: number, y: number) => (roi: ROI) => panRoi(roi, { x, y }, UNIT);

const KEYS: Readonly<Record<string, (roi: ROI) => ROI>> = {
  '+': zoomBy(1.25),
  '=': zoomBy(1.25), // the same key without Shift, on many keyboards
  '-': zoomBy(0.8),
  ArrowLeft: moveBy(0.1, 0),
  ArrowRight: moveBy(-0.1, 0),
  ArrowUp: moveBy(0, 0.1),
  ArrowDown: moveBy(0, -0.1),
};

/** Each notch shows a quarter more or less. The small steps of a trackpad come to the same sum. */
const NOTCH_SCALE = Math.log(1.25);

function readScale(event: WheelEvent): number {
  const notches = pixelsOf(event) / NOTCH;
  // With Ctrl, browsers tell a pinch on a trackpad, and the logarithm of its scale. A wheel still turns by notches.
  const step = event.ctrlKey ? clamp(notches, -NOTCH_SCALE, NOTCH_SCALE) : notches * NOTCH_SCALE;
  return Math.exp(-step);
}

type Zoomed = {
  /** What the panel shows now; nothing for the whole picture. */
  getRoi: () => ROI | undefined;
  /** Called at most once in an animation frame, with the panel's width divided by its height. */
  onChange: (roi: ROI, panelShape: number) => void;
};

/**
 * Lets fingers, the wheel and keys enlarge a part of a panel's picture. Fingers may come and go meanwhile: the picture
 * stays with those that are down. A single finger on a whole picture is left to whatever lies around the panel. The
 * returned function ends all that.
 */
export function watchZoom(element: HTMLElement, { getRoi, onChange }: Zoomed): () => void {
  const watching = new AbortController();
  const { signal } = watching;
  const fingers = new Map<number, PointerEvent>();
  let isMoving = false;
  /** What was shown, and where the fingers were, when the last of them came or went. */
  let grip: (Grasp & { roi: ROI }) | undefined;
  let next: ROI | undefined;
  let frame = 0;

  const getCurrent = () => next ?? getRoi() ?? WHOLE_PICTURE;
  const report = () => {
    const roi = next;
    frame = 0;
    next = undefined;
    if (roi && !isSame(roi, getCurrent())) onChange(roi, element.clientWidth / element.clientHeight);
  };
  const show = (roi: ROI) => {
    next = roi;
    frame ||= requestAnimationFrame(report);
  };

  const takeGrip = () => {
    const grasp = graspOf(fingers);
    grip = grasp && { ...grasp, roi: getCurrent() };
  };
  const letGo = () => {
    fingers.clear();
    takeGrip();
  };

  const onPointerDown = (down: PointerEvent) => {
    if (down.button !== 0 || fingers.size === 2) return;
    element.setPointerCapture(down.pointerId); // a mouse may leave the panel on its way
    fingers.set(down.pointerId, down);
    isMoving = fingers.size === 2;
    if (isMoving) ignoreFinger(); // the first one taps and holds no more
    takeGrip();
    const onEnd = () => {
      if (fingers.delete(down.pointerId)) takeGrip();
    };
    followPress(down, { source: element, onMove: onPointerMove, onEnd, signal });
  };
  const onPointerMove = (event: PointerEvent) => {
    const known = fingers.get(event.pointerId);
    if (!known || !grip) return;
    if (!isMoving) {
      if (!hasMoved(known, event)) return;
      if (hasHeld(known, event)) return letGo();
      isMoving = true;
    }
    fingers.set(event.pointerId, event);
    const now = graspOf(fingers);
    if (!now) return;
    const area = element.getBoundingClientRect();
    const [from, to] = [grip.center, now.center];
    if (now.spread) show(pinchRoi(grip.roi, { scale: now.spread / grip.spread, from, to }, area));
    else if (isRoiActive(grip.roi)) show(panRoi(grip.roi, { x: to.x - from.x, y: to.y - from.y }, area));
  };

  const onWheel = (event: WheelEvent) => {
    event.preventDefault();
    const at = { x: event.clientX, y: event.clientY };
    const pinch = { scale: readScale(event), from: at, to: at };
    show(pinchRoi(getCurrent(), pinch, element.getBoundingClientRect()));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const change = KEYS[event.key];
    const isForBrowser = event.ctrlKey || event.metaKey || event.altKey;
    const isForOthers = event.defaultPrevented || isLayerOpen() || isTextField(event.target);
    if (!change || isForBrowser || isForOthers) return;
    if (event.key.startsWith('Arrow') && !isRoiActive(getCurrent())) return;
    event.preventDefault();
    show(change(getCurrent()));
  };

  element.addEventListener('pointerdown', onPointerDown, { signal });
  element.addEventListener('wheel', onWheel, { signal, passive: false });
  window.addEventListener('keydown', onKeyDown, { signal }); // a button of the tool bar may have the focus
  window.addEventListener('resize', takeGrip, { signal }); // the picture lies elsewhere now
  return () => {
    watching.abort();
    cancelAnimationFrame(frame);
  };
}

/** Where the fingers are: their middle, and how far two of them are apart. */
type Grasp = { center: Point; spread: number };

function graspOf(fingers: ReadonlyMap<number, PointerEvent>): Grasp | undefined {
  const [first, second] = fingers.values();
  if (!first) return undefined;
  if (!second) return { center: { x: first.clientX, y: first.clientY }, spread: 0 };
  const center = { x: (first.clientX + second.clientX) / 2, y: (first.clientY + second.clientY) / 2 };
  const spread = Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY);
  return { center, spread: Math.max(spread, 1) };
}
