/*
 * Drives fingers, the mouse and keys over wrappers drawn in a browser page, and compares a log of
 * names with the gestures expected. Each test fills its own log through the handlers of
 * noteGestures, and at times through click handlers, so an extra entry fails as surely as a
 * missing one. Some tests end with one more ordinary click, which shows that whatever held back
 * the first click does not hold back the next.
 */
import { type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { dragWithMouse, finger, middleOf, mouse } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { UxConstants } from '../../libs/UxConstants';
import { GlassPane } from './GlassPane';
import { HammerTapWrapper } from './HammerTapWrapper';

/** Handlers that note what they are called for. */
function noteGestures(log: string[], prefix = '') {
  const note = (name: string) => () => void log.push(prefix + name);
  return {
    onTap: note('tap'),
    onTapHold: note('hold'),
    onSwipeLeft: note('left'),
    onSwipeRight: note('right'),
  };
}

/** By then, a finger that rests for long enough has made its hold. */
const nextDrawing = () => new Promise(requestAnimationFrame);

/**
 * Looked up anew at each call, since some tests replace the element while a gesture is under way.
 */
const field = () => page.getByTestId('field').element();
const Field = () => <div data-testid="field" style={{ height: 200 }} />;

// A few pixels of drift still make a tap. A movement of 90 across and 20 down is a swipe, but 20
// across and 90 down is nothing at all, not even a tap.
test.each([
  { by: { x: 0, y: 0 }, seen: ['tap'] },
  { by: { x: 6, y: 6 }, seen: ['tap'] },
  { by: { x: 90, y: 20 }, seen: ['right'] },
  { by: { x: -90, y: 20 }, seen: ['left'] },
  { by: { x: 20, y: 90 }, seen: [] },
])('a finger that moves by $by.x and $by.y pixels makes $seen', async ({ by, seen }) => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <Field />
    </HammerTapWrapper>,
  );
  await finger.drag(field(), by);
  expect(log).toEqual(seen);
});

test('a hold is reported while the finger rests, and no tap and no click follow', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      {/* biome-ignore lint/a11y: what matters is the browser's click */}
      <div data-testid="field" style={{ height: 200 }} onClick={() => log.push('click')} />
    </HammerTapWrapper>,
  );
  await finger.down(middleOf(field()));
  // The finger is lifted only after this, so the hold must have been reported while it was still
  // down.
  await expect.poll(() => log.length).toBeGreaterThan(0);
  await finger.up();
  // The mouse button stays down for 600 ms, which makes the second hold. The quick click after it
  // brings both a tap and a click, so the hold before has not blocked them.
  await userEvent.click(field(), { delay: 600 });
  await userEvent.click(field());
  expect(log).toEqual(['hold', 'hold', 'tap', 'click']);
});

test.each([
  { input: 'finger', hand: finger },
  { input: 'mouse', hand: mouse },
])('a $input that moves while the page is busy holds nothing', async ({ hand }) => {
  const log: string[] = [];
  const holdTime = 3000; // on a busy machine, the move may come a while after the press
  const gesture: { pressMinimumDuration: number } = UxConstants.gesture;
  vi.spyOn(gesture, 'pressMinimumDuration', 'get').mockReturnValue(holdTime);
  // By its end, the move waits for the page, which has no way to look.
  const work = () => {
    // The page is kept busy for 4500 ms, 1500 longer than a hold takes. The time for a hold is
    // thus over before the page can learn that the pointer has moved.
    const end = performance.now() + holdTime + 1500;
    while (performance.now() < end);
  };
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <div data-testid="field" style={{ height: 200 }} onPointerDown={work} />
    </HammerTapWrapper>,
  );
  const { x, y } = middleOf(field());
  const target = { x: x + 60, y };
  await hand.slide({ x, y }, target);
  // Gives a hold that was wrongly made the chance to show up in the log before the pointer is
  // lifted.
  await nextDrawing();
  await hand.up(target);
  expect(log).toEqual([]); // and it is too slow for a swipe
});

test('fingers that come one after the other to pinch hold nothing', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <Field />
    </HammerTapWrapper>,
  );
  const { x, y } = middleOf(field());
  // Only the timeouts are faked. Animation frames stay real, or nextDrawing would never resolve.
  const timers = vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await finger.down({ x, y });
  await finger.down({ x, y }, { x: x + 60, y });
  timers.advanceTimersByTime(UxConstants.gesture.pressMinimumDuration);
  await nextDrawing();
  // Checked while both fingers still rest, since that is when a hold would be reported.
  expect(log).toEqual([]);
  await finger.up();
});

test('a drag over a list scrolls it, and a finger that stops the list means no row', async () => {
  const log: string[] = [];
  const { container } = render(
    <div style={{ height: 200, overflow: 'auto' }}>
      <HammerTapWrapper {...noteGestures(log)}>
        <div style={{ height: 5000 }} />
      </HammerTapWrapper>
    </div>,
  );
  const list = container.firstElementChild as HTMLElement;
  await finger.drag(list, { x: 0, y: -80 });
  await expect.poll(() => list.scrollTop).toBeGreaterThan(0);

  // Moves the list by a pixel every 5 ms, so that it is still scrolling when the finger comes down
  // on it.
  const scroll = setInterval(() => list.scrollBy(0, 1), 5);
  // More than the 80 pixels of the drag, so the steady scrolling is under way before the tap.
  await expect.poll(() => list.scrollTop).toBeGreaterThan(100);
  await finger.tap(list);
  clearInterval(scroll);
  expect(log).toEqual([]);
});

// The inner settings are spread last and override the handlers before them. With onTap undefined,
// the inner wrapper returns before it stops the event, so the outer one gets the tap even though
// stopPropagation is on.
test.each([
  { inner: {}, seen: ['inner tap'] },
  { inner: { stopPropagation: false }, seen: ['inner tap', 'outer tap'] },
  { inner: { onTap: undefined }, seen: ['outer tap'] },
])('a tap travels outwards until a wrapper stops it: $seen', async ({ inner, seen }) => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log, 'outer ')}>
      <section>
        <HammerTapWrapper {...noteGestures(log, 'inner ')} {...inner}>
          <Field />
        </HammerTapWrapper>
      </section>
    </HammerTapWrapper>,
  );
  await userEvent.click(field());
  expect(log).toEqual(seen);
});

// The field is a child of the wrapper for React, but not in the document. Gestures travel through
// the document, so they pass the wrapper by.
test('a tap in a dialog does not reach the row that has opened the dialog', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <div>{createPortal(<Field />, document.body)}</div>
    </HammerTapWrapper>,
  );
  await userEvent.click(field());
  expect(log).toEqual([]);
});

test('what can be operated by itself keeps its taps, with every kind of input', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log, 'row ')}>
      <div>
        <span>Northgate</span>
        <button type="button" onClick={() => log.push('button')}>
          Remove
        </button>
      </div>
    </HammerTapWrapper>,
  );
  const button = page.getByRole('button').element();
  await finger.tap(button);
  // The click that follows a finger's tap may come late. Without the wait, it could mix with the
  // click of the mouse below.
  await expect.poll(() => log.length).toBeGreaterThan(0);
  await userEvent.click(button);
  await userEvent.keyboard('{Enter}');
  // One entry for each of finger, mouse and key, and no row tap: the button lies within the
  // wrapper but is not its first element, the div, so it keeps its taps.
  expect(log).toEqual(['button', 'button', 'button']);
  await userEvent.click(page.getByText('Northgate'));
  expect(log.slice(3)).toEqual(['row tap']);
});

// No swipe reaches 1000 pixels per millisecond, so the handler is not called. The wrapper still
// marks the swipe as wanted before it compares the speed, and the drag must not end in a click.
test('a swipe of the mouse ends in no click, even if it is too slow to count', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)} swipeVelocity={1000}>
      <button type="button" style={{ width: 200 }} onClick={() => log.push('click')}>
        Live
      </button>
    </HammerTapWrapper>,
  );
  const button = page.getByRole('button').element();
  await dragWithMouse(button, { x: 50, y: 0 });
  await userEvent.click(button);
  expect(log).toEqual(['tap', 'click']);
});

test('a press that opens a menu, as with Ctrl on a Mac, is no tap as well', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <p>Live</p>
    </HammerTapWrapper>,
  );
  const text = page.getByText('Live').element();
  await mouse.down(middleOf(text));
  // Arrives between press and release. It counts as the hold, and the release must then add no
  // tap.
  text.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, ctrlKey: true }));
  await mouse.up(middleOf(text));
  expect(log).toEqual(['hold']);
});

// Here the button is itself the first element of the wrapper, so its taps are reported instead of
// being left to it.
test('a key taps the button that a wrapper holds', async () => {
  const log: string[] = [];
  render(
    <HammerTapWrapper {...noteGestures(log)}>
      <button type="button">Live</button>
    </HammerTapWrapper>,
  );
  await userEvent.keyboard('{Tab}{Enter}');
  await userEvent.keyboard(' ');
  expect(log).toEqual(['tap', 'tap']);
});

/**
 * Replaces its own element without the wrapper being drawn again, so the wrapper has to look for
 * its first element at each gesture.
 */
function Changing() {
  const [isNew, setIsNew] = useState(false);
  if (isNew) return <h2 data-testid="field">New</h2>;
  return (
    <p data-testid="field" onMouseEnter={() => setIsNew(true)}>
      Old
    </p>
  );
}

test('texts, several elements and components that draw others are as good a content as one element', async () => {
  const log: string[] = [];
  render(
    <>
      <HammerTapWrapper {...noteGestures(log, 'text ')}>Only a text</HammerTapWrapper>
      <HammerTapWrapper {...noteGestures(log, 'changed ')}>
        <Changing />
        <p>Second</p>
      </HammerTapWrapper>
    </>,
  );
  await userEvent.click(page.getByText('Only a text'));
  // Brings in the new heading first, so that the click after it lands on an element that was not
  // there at the start.
  await userEvent.hover(field());
  await userEvent.click(field());
  await userEvent.click(page.getByText('Second'));
  // The click on the second paragraph leaves no entry, because only the first element counts. A
  // wrapper with nothing but text is its own content.
  expect(log).toEqual(['text tap', 'changed tap']);
});

test('a redraw under the finger loses no tap, and a wrapper that goes takes its gesture along', async () => {
  const log: string[] = [];
  const draw = (text: string) => (
    <HammerTapWrapper {...noteGestures(log, `${text} `)}>
      <p key={text} data-testid="field">
        {text}
      </p>
    </HammerTapWrapper>
  );
  const { redraw } = render(draw('old'));
  // Draws anew between the press and the release, and only once, so that later taps are left
  // alone.
  const redrawUnderFinger = (next: ReactNode) =>
    field().addEventListener('pointerdown', () => redraw(next), { once: true });

  redrawUnderFinger(draw('new'));
  await finger.tap(field());
  // The key makes React replace the paragraph instead of changing its text. The tap still counts,
  // and goes to the handlers drawn last.
  expect(log).toEqual(['new tap']);
  redrawUnderFinger(null);
  await finger.tap(field());
  expect(log).toEqual(['new tap']);
});

/** A button under a pane that the first tap removes. */
function Covered({ log }: { log: string[] }) {
  const [isCovered, setIsCovered] = useState(true);
  const uncover = () => {
    log.push('pane');
    setIsCovered(false);
  };
  return (
    <>
      <button type="button" style={{ position: 'fixed', inset: 0 }} onClick={() => log.push('beneath')}>
        Beneath
      </button>
      <GlassPane display={isCovered} onTap={uncover} />
    </>
  );
}

test.each([
  { input: 'finger', tap: (element: Element) => finger.tap(element) },
  { input: 'mouse', tap: (element: Element) => userEvent.click(element) },
])('the $input that dismisses a glass pane clicks nothing beneath', async ({ tap }) => {
  const log: string[] = [];
  render(<Covered log={log} />);
  await tap(document.body);
  expect(log).toEqual(['pane']);
  // The button fills the window, so this click reaches it now that the pane is gone. Only the tap
  // that removed the pane was kept from it.
  await userEvent.click(document.body);
  expect(log).toEqual(['pane', 'beneath']);
});
