/*
 * Checks the strip in a real browser: how fingers, mouse, wheel and keys move or zoom it, what it
 * tells the stores and a screen reader, and what it draws. The tests start from showStrip, which
 * puts a search into the store, sets the time to noon and renders the strip. Most then act on it
 * and read the time back as minutes from noon, while the last ones read pixels from the canvas.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf } from '../../../../test/browser/finger';
import { nextAction } from '../../../../test/browser/nextAction';
import { playHabit } from '../../../../test/browser/playHabit';
import { render } from '../../../../test/browser/render';
import { setHidden } from '../../../../test/browser/setHidden';
import { showSearch } from '../../../../test/browser/showSearch';
import { emptyUnseenCanvases } from '../../../../test/inside/habits/canvases';
import * as KZWEB2 from '../../api-v2';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { Camera } from '../types/Camera';
import { ScrollableTimeLine } from './ScrollableTimeLine';

// The library for gestures looks for a touch screen as soon as it is loaded, and this browser has none.
vi.hoisted(() => Object.defineProperty(navigator, 'maxTouchPoints', { value: 5 }));

const { search } = PanelGroupTypes;
const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1');
const source = new KZWEB2.Camera(recorder, 1, 0, 'Main Gate');

/** In minutes from noon of some day. */
const at = (minutes: number) => new Date(Date.UTC(2024, 2, 4, 12) + minutes * 60_000);

/** An hour is 360 px wide, so that a minute has six. At noon it begins to record for a reason. */
function showStrip(clearTimer = vi.fn()) {
  const { MetadataItem, MetadataInformation } = KZWEB2;
  // Nothing is recorded before minute -20 or after minute 10, so the strip has free run, an event
  // and empty stretches to tell apart.
  const stretches = [
    new MetadataItem(at(-20), at(0), ['freeRun']),
    new MetadataItem(at(0), at(10), ['motion']),
  ];
  const metadata = new KZWEB2.Metadata([new MetadataInformation(source, stretches)]);
  // A search cannot reach beyond the present. This matters where a test sets the clock: at minute
  // 3, the search ends there and not at minute 60.
  const end = new Date(Math.min(at(60).getTime(), Date.now()));
  const request = { items: [new Camera(source)], start: at(-60), end };
  showSearch(request, { nvr: { metadata, search: null } });
  PanelActions.setPlaybackSpeed(search, 1);
  SearchActions.setTime(at(0));
  const model = SearchStore.getMetadata();
  if (!model) throw new Error('There is no search.');
  render(
    <div style={{ width: 360 }}>
      <ScrollableTimeLine metadata={model} clearTimer={clearTimer} />
    </div>,
  );
  return { strip: page.getByRole('slider', { name: 'Timeline' }), clearTimer };
}

const minutesFromNoon = () => ((SearchStore.getShownTime()?.getTime() ?? 0) - at(0).getTime()) / 60_000;

// At six pixels a minute, 60 px to the right lead 10 minutes back. The way up or down does not
// count.
test('the strip stays with the finger, and leaves the players paused where it ends', async () => {
  const { strip, clearTimer } = showStrip();
  const { x, y } = middleOf(strip.element());
  await finger.down({ x, y });
  expect([SearchStore.getSpeedSearch(), clearTimer.mock.calls.length]).toEqual([false, 0]);

  await finger.move({ x: x + 60, y: y + 30 });
  await expect.poll(minutesFromNoon).toBe(-10);
  expect([SearchStore.getSpeedSearch(), PanelStore.getPlaybackSpeed(search)]).toEqual([true, 0]);
  expect(clearTimer).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('button')).toHaveTextContent('Mar 04,2024 11:50:00 AM');

  // This must not shift the drag, which counts from where the finger went down: 30 px to the left
  // of that are 5 minutes after noon, not 6.
  SearchActions.setTime(at(1)); // a player tells late where it was
  await finger.move({ x: x - 30, y });
  // The wait has to begin before the finger is lifted, or the action would be missed.
  const sought = nextAction(PanelActions.seekToTime);
  await finger.up();
  expect((await sought).payload).toMatchObject({ time: at(5) });
  expect([SearchStore.getSpeedSearch(), PanelStore.getPlaybackSpeed(search)]).toEqual([false, 0]);
});

test('the strip also stays with the mouse on a second screen, whose pixels are finer', async () => {
  const { strip } = showStrip();
  const canvas = strip.element() as HTMLCanvasElement;
  await expect.poll(() => canvas.width).toBe(360);
  // The ratio changes after the canvas got its width, so both disagree during the drag. The 60 px
  // must still be 10 minutes, not 5 or 20.
  vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(2);
  onTestFinished(() => void vi.restoreAllMocks());
  await finger.drag(canvas, { x: 60, y: 0 });
  expect(minutesFromNoon()).toBe(-10);
});

test('a finger that only rests on the strip pauses nothing', async () => {
  const { strip } = showStrip();
  const { x, y } = middleOf(strip.element());
  await finger.down({ x, y });
  await finger.move({ x: x + 5, y: y + 20 });
  await finger.up();
  expect([SearchStore.getSpeedSearch(), PanelStore.getPlaybackSpeed(search)]).toEqual([false, 1]);
});

/** @param from how far the fingers are apart, in pixels */
async function pinch(strip: Element, from: number, to: number) {
  const { x, y } = middleOf(strip);
  // Both fingers keep the same distance from the middle, so that the pinch has no sideways drag in
  // it.
  const fingers = (distance: number) => [-1, 1].map((side) => ({ x: x + (side * distance) / 2, y }));
  await finger.down(...fingers(from));
  await finger.move(...fingers((from + to) / 2));
  await finger.move(...fingers(to));
  await finger.up();
}

/** The browser's own zoom must not come on top. */
const turnWheel = (turn: WheelEventInit) => (strip: Element) => {
  // Without cancelable, preventDefault would have no effect and defaultPrevented would stay false.
  const event = new WheelEvent('wheel', { ...turn, bubbles: true, cancelable: true });
  strip.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(Boolean(turn.ctrlKey));
};

// The wheel alone changes nothing, so its 10 minutes are the interval at the start. The others go
// one step finer, to 5, or coarser, to 15.
test.each([
  { name: 'fingers that spread', zoom: (strip: Element) => pinch(strip, 100, 180), minutes: 5 },
  { name: 'fingers that close', zoom: (strip: Element) => pinch(strip, 180, 100), minutes: 15 },
  { name: 'the wheel with the control key', zoom: turnWheel({ deltaY: -100, ctrlKey: true }), minutes: 5 },
  { name: 'the wheel alone', zoom: turnWheel({ deltaY: -100 }), minutes: 10 },
  { name: 'the key "-"', zoom: () => userEvent.keyboard('-'), minutes: 15 },
])('after $name a main interval has $minutes minutes', async ({ zoom, minutes }) => {
  const { strip } = showStrip();
  strip.element().focus();
  await zoom(strip.element());
  expect(SearchStore.getSpeedSearch()).toBe(false);
  // This key moves the time by one main interval, which makes the zoom readable as minutes from
  // noon.
  await userEvent.keyboard('{PageUp}');
  expect(minutesFromNoon()).toBe(minutes);
});

test('a key drags for as long as it is held, and a screen reader hears where it gets', async () => {
  const { strip } = showStrip();
  strip.element().focus();
  await expect.element(strip).toHaveAttribute('aria-valuetext', 'Mar 04,2024 12:00:00 PM');
  SearchActions.setTime(at(1));
  // The key goes down three times and is not released, so the state in the middle of the drag can
  // be checked. It leads from 12:01 to 11:55.
  await userEvent.keyboard('{ArrowLeft>3}');
  await expect.element(strip).toHaveAttribute('aria-valuetext', 'Mar 04,2024 11:55:00 AM');
  expect([SearchStore.getSpeedSearch(), PanelStore.getPlaybackSpeed(search)]).toEqual([true, 0]);
  await userEvent.keyboard('{/ArrowLeft}');
  expect([SearchStore.getSpeedSearch(), minutesFromNoon()]).toEqual([false, -5]);
});

test('the slider has the time of the latest search, not that of the one before', async () => {
  const { strip } = showStrip();
  await expect.element(strip).toHaveAttribute('aria-valuenow', `${at(0).getTime()}`);
  showSearch({ items: [new Camera(source)], start: at(-90), end: at(-60) });
  await expect.element(strip).toHaveAttribute('aria-valuenow', `${at(-90).getTime()}`);
  await expect.element(strip).toHaveAttribute('aria-valuetext', 'Mar 04,2024 10:30:00 AM');
});

/**
 * In minutes, as minutesFromNoon counts.
 */
const SECOND = 1 / 60;

// The drag of 100 px would lead almost 17 minutes ahead, beyond each end. At 10.5, the recording
// stopped half a minute ago, and the strip halts a second before its end; at 12, two minutes have
// passed, and it goes on to the present.
test.each([
  { name: 'at the last picture of what was searched', now: 3, end: 3 - SECOND },
  { name: 'at the last picture, where recording goes on', now: 10.5, end: 10 - SECOND },
  { name: 'at the present, where nothing was recorded for long', now: 12, end: 12 },
])('a drag towards the future ends $name', async ({ now, end }) => {
  // The clock is set before the strip is shown, since showStrip takes the end of the search from
  // it. Other timers stay real, so that rendering goes on.
  vi.useFakeTimers({ toFake: ['Date'], now: at(now) });
  onTestFinished(() => void vi.useRealTimers());
  const { strip } = showStrip();
  await finger.drag(strip.element(), { x: -100, y: 0 });
  expect(minutesFromNoon()).toBeCloseTo(end);
});

test('what was recorded lies where its time is, and is drawn anew only when it moves', async () => {
  const { strip } = showStrip();
  const canvas = strip.element() as HTMLCanvasElement;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  const drawings = vi.spyOn(context, 'clearRect');
  /** What the row shows so many pixels from the left: free run is green, an event blue. */
  const kindAt = (x: number) => {
    const [, green = 0, blue = 0] = context.getImageData(x, 25, 1, 1).data;
    return green > blue ? 'freeRun' : 'event';
  };
  // Noon is in the middle, at 180 px, with free run to its left and the event to its right.
  await expect.poll(() => [kindAt(177), kindAt(182)]).toEqual(['freeRun', 'event']);

  drawings.mockClear();
  // Sixty changes within one frame make one drawing. The last is 59 seconds after noon, which
  // moves the strip by 5.9 px, so that noon lies near 174.
  for (let second = 0; second < 60; second++)
    SearchActions.setTime(new Date(at(0).getTime() + second * 1000));
  await nextFrame();
  expect(drawings).toHaveBeenCalledOnce();
  expect([kindAt(172), kindAt(176)]).toEqual(['freeRun', 'event']);
  // These times are 6.0 to 6.3 px from noon. That is the same whole pixel as before, so nothing
  // has to be drawn.
  for (let step = 0; step < 4; step++) SearchActions.setTime(new Date(at(1).getTime() + step * 1000));
  await nextFrame();
  expect(drawings).toHaveBeenCalledOnce();
});

test('the strip of a search that stands is seen again where the browser has emptied its canvas unseen', async () => {
  playHabit(emptyUnseenCanvases);
  const { strip } = showStrip();
  const canvas = strip.element() as HTMLCanvasElement;
  const look = () => canvas.toDataURL();
  const empty = look();
  await expect.poll(look).not.toBe(empty);
  // One more frame lets a drawing that is still due finish, so that the picture to compare with is
  // the final one.
  await nextFrame();
  const before = look();
  setHidden(true);
  setHidden(false);
  await expect.poll(look).toBe(before);
});

test('a row is hatched where nobody has searched, and plain where nothing was recorded', async () => {
  const { strip } = showStrip();
  const canvas = strip.element() as HTMLCanvasElement;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  /** Of which half of the row less is plain than the lines of the scale hide. */
  const getHatched = () => {
    const isHatched = (left: number) => {
      // Seen as 32-bit numbers, the four bytes of a pixel can be compared at once. Of 160 pixels,
      // fewer than 100 plain ones mean hatching.
      const colours = new Uint32Array(context.getImageData(left, 25, 160, 1).data.buffer);
      return colours.filter((colour) => colour === 0xff_da_da_da).length < 100;
    };
    // The two samples reach from 5 to 164 and from 195 to 354, and so keep clear of the middle.
    return [isHatched(5), isHatched(195)];
  };
  // With the start of the search in the middle, the left half lies before it and is hatched. With
  // its end there, it is the right half.
  for (const { minute, hatched } of [
    { minute: -60, hatched: [true, false] },
    { minute: 60, hatched: [false, true] },
  ]) {
    SearchActions.setTime(at(minute));
    await expect.poll(getHatched).toEqual(hatched);
  }
});

/**
 * The timeout runs after the callbacks of that frame, also those that were requested later than
 * this one.
 */
const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
