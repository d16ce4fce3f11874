/*
 * Checks how long a bar stays shown, by drawing a button that mirrors the hook's state and toggles
 * it. The first table plays waits, taps and changed inputs on a stopped clock and notes after each
 * step whether the bar is shown. The second test makes a press first, by key or by click, and then
 * sees whether a newly drawn bar counts down.
 */
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import { UxConstants } from '../../libs/UxConstants';
import { useBarVisibility } from './useBarVisibility';

type BarInput = Parameters<typeof useBarVisibility>[0];
type Step = 'wait' | 'tap' | Partial<BarInput>;

function Bar(bar: BarInput) {
  const [isShown, toggle] = useBarVisibility(bar);
  return <button type="button" aria-pressed={isShown} onClick={toggle} />;
}

const hover: BarInput = { mayHide: true, staysAtFirst: false, isInUse: false };
const persistent: BarInput = { ...hover, mayHide: false };

// Each entry in shown belongs to the step at the same place. The bar that has come late starts
// without a countdown, so a wait leaves it; one tap hides it, and the next shows it with a
// countdown that the last wait ends.
test.each<{ what: string; bar: BarInput; steps: Step[]; shown: boolean[] }>([
  {
    what: 'hides by itself, comes back by a tap, and hides again',
    bar: hover,
    steps: ['wait', 'tap', 'wait'],
    shown: [false, true, false],
  },
  {
    what: 'stays when it is persistent, until it is tapped away',
    bar: persistent,
    steps: ['wait', 'tap', 'tap', 'wait'],
    shown: [true, false, true, true],
  },
  {
    what: 'stays when it has come late, until a tap has brought it back',
    bar: { ...hover, staysAtFirst: true },
    steps: ['wait', 'tap', 'tap', 'wait'],
    shown: [true, false, true, false],
  },
  {
    what: 'stays while it is used, and as long again after that',
    bar: hover,
    steps: [{ isInUse: true }, 'wait', { isInUse: false }, 'wait'],
    shown: [true, true, true, false],
  },
  {
    what: 'hides once nothing on it is active any more',
    bar: persistent,
    steps: ['wait', { mayHide: true }, 'wait'],
    shown: [true, true, false],
  },
  {
    what: 'hides though something has become active meanwhile',
    bar: hover,
    steps: [{ mayHide: false }, 'wait'],
    shown: [true, false],
  },
])('a bar $what', ({ bar, steps, shown }) => {
  stopClock();
  const { container, redraw } = render(<Bar {...bar} />);
  const button = () => container.querySelector('button') ?? expect.fail();
  let current = bar;
  const seen = steps.map((step) => {
    // One wait lasts as long as the hook's own timer, so a running countdown ends within it. A tap
    // is flushed, since the state is read right after it.
    if (step === 'wait') passTime(UxConstants.timeout.slow);
    else if (step === 'tap') flushSync(() => button().click());
    else {
      // Changes add up: a later redraw keeps what earlier steps have set.
      current = { ...current, ...step };
      redraw(<Bar {...current} />);
    }
    return button().ariaPressed === 'true';
  });
  expect(seen).toEqual(shown);
});

test.each([
  {
    what: 'stays for whoever has come by key or screen reader',
    press: () => userEvent.keyboard('{Enter}'),
    shown: true,
  },
  { what: 'hides again from a hand', press: (panel: Element) => userEvent.click(panel), shown: false },
])('a bar $what', async ({ press, shown }) => {
  const { container } = render(<button type="button">Gate</button>);
  const panel = container.querySelector('button') ?? expect.fail();
  panel.focus();
  await press(panel);
  // The press is awaited while the clock still runs; just the countdown of the bar drawn next
  // needs it stopped.
  stopClock();
  const bar = render(<Bar {...hover} />).container.querySelector('button');
  passTime(UxConstants.timeout.slow);
  expect(bar?.ariaPressed).toBe(`${shown}`);
});
