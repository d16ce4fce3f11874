/*
 * Presses a button made with `useHold` in a real browser, by finger, mouse, key and screen reader,
 * and compares two logs. The cell writes `press` and `up` into one, and the panel around it writes
 * the type of whatever reaches it into the other. Each test draws its own cell first, so both logs
 * begin empty. What React draws or a timer ends is polled for, while calls that come at once are
 * compared directly.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { dragWithMouse, finger, middleOf, pressByReader } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { HammerTapWrapper } from './HammerTapWrapper';
import { useHold } from './useHold';

type CellState = 'ready' | 'disabled' | 'gone';

function Cell({ presses, isDisabled }: { presses: string[]; isDisabled: boolean }) {
  // Without `onPress` the hook gives no props at all, so React detaches the ref, and that ends a
  // press still under way.
  const { isHeld, holdProps } = useHold({
    onPress: isDisabled ? undefined : () => presses.push('press'),
    onPressUp: () => presses.push('up'),
  });
  return (
    <button type="button" {...holdProps} style={{ width: 100, height: 100 }}>
      {/* What is drawn anew under a finger must not take the finger along. */}
      <span key={String(isHeld)}>{isHeld ? 'Turning' : 'Turn'}</span>
    </button>
  );
}

/** A cell that notes its presses, on a panel that notes what reaches it. */
function renderCell() {
  const presses: string[] = [];
  const reached: string[] = [];
  // Serves the DOM handlers and the gesture handlers alike, since it reads nothing but the type.
  const note = ({ type }: { type: string }) => void reached.push(type);
  const draw = (state: CellState) => (
    <HammerTapWrapper onTap={note} onTapHold={note} onSwipeLeft={note} onSwipeRight={note}>
      {/* biome-ignore lint/a11y: it stands for a panel, which has a role and keys of its own */}
      <div
        onClick={note}
        onPointerDown={note}
        onMouseDown={note}
        onTouchStart={note}
        onTouchEnd={note}
        onKeyDown={note}
        onContextMenu={note}
        style={{ width: 400, padding: 20 }}
      >
        {state !== 'gone' && <Cell presses={presses} isDisabled={state === 'disabled'} />}
      </div>
    </HammerTapWrapper>
  );
  // Later states are drawn into the same tree with the same arrays, so a press that began before a
  // change is still logged after it.
  const { redraw } = render(draw('ready'));
  return { presses, reached, change: (state: CellState) => redraw(draw(state)) };
}

const cell = () => page.getByRole('button').element();
const isHeld = () => page.getByText('Turning').query() !== null;

test.each<{ way: string; end(change: (state: CellState) => void): unknown }>([
  { way: 'the finger is lifted', end: () => finger.up() },
  {
    way: 'the finger is lifted elsewhere',
    async end() {
      // The cell reaches 50 pixels from its middle, so a move by 150 ends 100 pixels outside. The
      // lift still counts because the cell has captured the pointer.
      const { x, y } = middleOf(cell());
      await finger.move({ x: x + 150, y });
      await finger.up();
    },
  },
  {
    way: 'the browser takes the touch away',
    // Only the pointer that began the press can end it, so the event must bear the id noted when
    // the finger went down.
    end: () => cell().dispatchEvent(new PointerEvent('pointercancel', { pointerId: heldBy })),
  },
  { way: 'the element goes', end: (change) => change('gone') },
  { way: 'the element is disabled', end: (change) => change('disabled') },
  { way: 'a dialog takes the focus', end: () => cell().dispatchEvent(new FocusEvent('blur')) },
  { way: 'the window loses the focus', end: () => window.dispatchEvent(new Event('blur')) },
  { way: 'the page is hidden', end: () => document.dispatchEvent(new Event('visibilitychange')) },
  { way: 'the application pauses', end: () => document.dispatchEvent(new Event('pause')) },
])('a press ends exactly once when $way, and the next one begins clean', async ({ end }) => {
  const { presses, change } = renderCell();
  // Listens on the cell itself, since the cell lets no `pointerdown` rise to the panel.
  cell().addEventListener('pointerdown', noteHolder);
  await finger.down(middleOf(cell()));
  await expect.poll(isHeld).toBe(true);
  expect(presses).toEqual(['press']);
  await end(change);
  await expect.poll(isHeld).toBe(false);
  // No polling here: `isHeld` is reset just before `onPressUp` is called, in the same run, so the
  // log is complete once the text has changed.
  expect(presses).toEqual(['press', 'up']);

  // Brings the cell back where the row has removed or disabled it. For the other rows this changes
  // nothing.
  change('ready');
  await expect.element(page.getByText('Turn')).toBeInTheDocument();
  // After a blur or a pause the press is over, yet the finger is still down, and it has to be
  // lifted before it can tap.
  await finger.up().catch(() => {}); // where it has been lifted already
  await finger.tap(cell());
  // A listener or an end left over from the first press would show here as a surplus entry.
  expect(presses).toEqual(['press', 'up', 'press', 'up']);
});

let heldBy = 0;
const noteHolder = (event: Event) => {
  if (event instanceof PointerEvent) heldBy = event.pointerId;
};

test('a second finger neither presses again nor ends the press of the first', async () => {
  const { presses } = renderCell();
  const { x, y } = middleOf(cell());
  // Both fingers land on the cell, as 20 pixels from the middle is well inside its 50. The second
  // finds a press under way, so `begin` is not called again.
  await finger.down({ x, y });
  await finger.down({ x, y }, { x: x + 20, y });
  await finger.liftSecond({ x: x + 20, y });
  expect(presses).toEqual(['press']);
  await finger.up();
  expect(presses).toEqual(['press', 'up']);
});

test('a mouse that slips off the element holds it until its button is released', async () => {
  const { presses } = renderCell();
  // What was logged at the last move, before the button was released. The final log alone could
  // not tell a press that ended on slipping off from one that lasted until the release.
  let before: string[] = [];
  const note = () => {
    // A copy, because `presses` itself goes on growing.
    before = [...presses];
  };
  const listening = new AbortController();
  // Capturing at the window hears the moves wherever the mouse is, before any handler further in.
  window.addEventListener('pointermove', note, { capture: true, signal: listening.signal });
  await dragWithMouse(cell(), { x: 150, y: 0 });
  listening.abort();
  expect({ before, presses }).toEqual({ before: ['press'], presses: ['press', 'up'] });
});

test.each([
  { with: 'a tap', use: () => finger.tap(cell()) },
  { with: 'a long press', use: () => finger.hold(cell()) },
  { with: 'a swipe', use: () => finger.drag(cell(), { x: 150, y: 0 }) },
  { with: 'a mouse that leaves it', use: () => dragWithMouse(cell(), { x: 150, y: 0 }) },
  { with: 'a right click', use: () => userEvent.click(cell(), { button: 'right' }) },
  { with: 'the space bar', use: () => pressKey(' ') },
  { with: 'Enter', use: () => pressKey('{Enter}') },
])('$with presses the element once, and the panel beneath hears nothing of it', async ({ use }) => {
  const { presses, reached } = renderCell();
  await use();
  // Waits for two entries rather than for the exact log, so that surplus ones still fail the
  // comparison below.
  await expect.poll(() => presses.length).toBeGreaterThan(1);
  await new Promise(requestAnimationFrame); // the browser's click comes last
  expect({ presses, reached }).toEqual({ presses: ['press', 'up'], reached: [] });
});

async function pressKey(key: string) {
  // Keys go to the element that has the focus.
  (cell() as HTMLElement).focus();
  await userEvent.keyboard(key);
}

test.each([
  { by: 'presses like a mouse', press: () => pressByReader(cell()) },
  { by: 'only clicks', press: () => (cell() as HTMLElement).click() },
])('a screen reader that $by holds the element for a moment', async ({ press }) => {
  const { presses } = renderCell();
  await press();
  // Neither way brings a release that could end the press, so a timer does, 500 milliseconds
  // later. Right after the click only the beginning may be logged.
  expect(presses).toEqual(['press']);
  await expect.poll(() => presses).toEqual(['press', 'up']);
});

test('a key that repeats presses once, and losing the focus ends that', async () => {
  const { presses } = renderCell();
  (cell() as HTMLElement).focus();
  // Sends five `keydown` events without a `keyup`. All but the first are marked as repeats, which
  // begin no press.
  await userEvent.keyboard('{Enter>5}');
  expect(presses).toEqual(['press']);
  (cell() as HTMLElement).blur();
  expect(presses).toEqual(['press', 'up']);
  // The blur has ended the press already, so releasing the key must not add a second `up`.
  await userEvent.keyboard('{/Enter}');
  expect(presses).toEqual(['press', 'up']);
});
