/*
 * Lets small components change under a double click and checks which of the clicks still have an
 * effect. Each test starts the filter on the window and hands its end to `onTestFinished`, so that
 * no listener is left to swallow clicks in the next test. What a component shows afterwards, or
 * what it has called, tells how many clicks got through.
 */
import { type ComponentProps, useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { HammerTapWrapper } from './HammerTapWrapper';
import { ignoreStrayTaps } from './ignoreStrayTaps';
import { useHold } from './useHold';

/** Shows one button after the other, always in the same place, on one page or on a page for each. */
function Steps({ names, pages = 'one' }: { names: readonly string[]; pages?: 'one' | 'many' }) {
  // As a key, the step gives each click a new button element. With 'many' the surrounding
  // `data-page` element is replaced too, which is how the filter tells a new page from the same
  // one.
  const [step, setStep] = useState(0);
  return (
    <div key={pages === 'many' ? step : undefined} data-page="step">
      <button key={step} type="button" style={{ width: 100 }} onClick={() => setStep(step + 1)}>
        {names[step]}
      </button>
    </div>
  );
}

// "Save" and "Delete" differ in their offer, so the second click is dropped at step 1. Both
// "Earlier" lie in the same page element, so both clicks count and lead to step 2. Both "Back"
// offer the same on different pages, so the second is dropped.
test.each([
  { names: ['Save', 'Delete', 'Nothing'], pages: 'one', shown: 'Delete' },
  { names: ['Earlier', 'Earlier', 'Earliest'], pages: 'one', shown: 'Earliest' },
  { names: ['Back', 'Back', 'First page'], pages: 'many', shown: 'Back' },
] as const)('a double click on $names.0 leads to $shown', async ({ names, pages, shown }) => {
  onTestFinished(ignoreStrayTaps());
  render(<Steps names={names} pages={pages} />);
  const button = page.getByRole('button');
  await button.dblClick();
  await expect.element(button).toHaveTextContent(shown);
  // A dropped click must not leave the new button dead. In the second row this one goes past the
  // last name and leaves the button empty, which is enough for the check.
  await button.click();
  await expect.element(button).not.toHaveTextContent(shown);
});

type Look = ComponentProps<'button'>;

function Switch({ draw }: { draw: (isOn: boolean) => Look }) {
  // The button element stays the same throughout. `data-on` is not among the attributes that the
  // filter compares, so the test can read the state there without influencing the outcome.
  const [isOn, setIsOn] = useState(false);
  return (
    <button type="button" data-testid="switch" data-on={isOn} onClick={() => setIsOn(!isOn)} {...draw(isOn)}>
      Recorder
    </button>
  );
}

// Each row changes just one of the attributes that make up the offer. `aria-current` is left away
// while off, and its absence also differs from "true".
test.each<{ shown: string; draw: (isOn: boolean) => Look }>([
  { shown: 'its name', draw: (isOn) => ({ 'aria-label': isOn ? 'Please wait' : 'Next' }) },
  { shown: 'a tick', draw: (isOn) => ({ role: 'checkbox', 'aria-checked': isOn }) },
  { shown: 'its look', draw: (isOn) => ({ 'aria-pressed': isOn }) },
  { shown: 'what it opens', draw: (isOn) => ({ 'aria-expanded': isOn }) },
  { shown: 'a mark', draw: (isOn) => ({ 'aria-current': isOn || undefined }) },
])(
  'what shows its state by $shown is not switched back by a double click, but by a third one',
  async ({ draw }) => {
    onTestFinished(ignoreStrayTaps());
    render(<Switch draw={draw} />);
    const button = page.getByTestId('switch');
    await button.dblClick();
    await expect.element(button).toHaveAttribute('data-on', 'true');
    // The dropped second click has made the filter forget the first, so this one is compared with
    // nothing and switches off.
    await button.click();
    await expect.element(button).toHaveAttribute('data-on', 'false');
    // On, dropped, off: if the filter still remembered the first click, the third would be dropped
    // as well and the switch would stay on.
    await button.tripleClick();
    await expect.element(button).toHaveAttribute('data-on', 'false');
  },
);

/**
 * All buttons have the same offer, so only the `li` around them tells one message from the next.
 * The keys let the remaining items keep their elements as they move up.
 */
function Messages() {
  const [messages, setMessages] = useState(['first', 'second', 'third']);
  const dismiss = (gone: string) => setMessages(messages.filter((message) => message !== gone));
  return messages.map((message) => (
    <li key={message}>
      <button type="button" onClick={() => dismiss(message)}>
        Dismiss
      </button>
    </li>
  ));
}

test('a double click dismisses one message, and not the next one, which has moved up', async () => {
  onTestFinished(ignoreStrayTaps());
  render(<Messages />);
  const buttons = page.getByRole('button');
  await buttons.first().dblClick();
  expect(buttons.elements()).toHaveLength(2);
});

function SearchThenPicture({ onTap }: { onTap: () => void }) {
  // The wrapper gets `onTap` only once the picture is there, so the second half of the double
  // click is the first tap that could reach it.
  const [isFound, setIsFound] = useState(false);
  const find = () => setIsFound(true);
  return (
    <HammerTapWrapper onTap={isFound ? onTap : undefined}>
      <div>
        {isFound ? (
          'Picture'
        ) : (
          <button type="button" onClick={find}>
            Search
          </button>
        )}
      </div>
    </HammerTapWrapper>
  );
}

test('a double click on a button is no tap on a picture that takes its place', async () => {
  onTestFinished(ignoreStrayTaps());
  const onTap = vi.fn();
  render(<SearchThenPicture onTap={onTap} />);
  await page.getByRole('button').dblClick();
  const picture = page.getByText('Picture');
  // Before the picture is drawn nothing could have been called, and the next check would prove
  // nothing.
  await expect.element(picture).toBeVisible();
  expect(onTap).not.toHaveBeenCalled();
  await picture.click({ position: { x: 200, y: 5 } }); // elsewhere, so that it is no third click
  expect(onTap).toHaveBeenCalledOnce();
});

function PictureThenPad({ onPress }: { onPress: () => void }) {
  const [isInFocus, setIsInFocus] = useState(false);
  const { holdProps } = useHold({ onPress });
  if (!isInFocus)
    return (
      <button type="button" onClick={() => setIsInFocus(true)}>
        Gate
      </button>
    );
  // React finds a button without a key in the same place as before, so it keeps the element and
  // changes only its text and props.
  return (
    <button type="button" {...holdProps}>
      Left
    </button>
  );
}

test('a double click on a picture turns no camera by the pad that it brings up, but quick presses there do', async () => {
  onTestFinished(ignoreStrayTaps());
  const onPress = vi.fn();
  render(<PictureThenPad onPress={onPress} />);
  await page.getByRole('button').dblClick();
  const arrow = page.getByRole('button', { name: 'Left' });
  await expect.element(arrow).toBeVisible();
  expect(onPress).not.toHaveBeenCalled();
  // A press is cancelled only if the one before it fell on something that can't be held, so two
  // quick ones on the pad make two calls.
  await arrow.dblClick();
  expect(onPress).toHaveBeenCalledTimes(2);
});

// With "Delete" the lifting does nothing and only the later tap is listed. With "Talk" both count,
// which makes two entries.
test.each([
  { now: 'Delete', clicks: [] },
  { now: 'Talk', clicks: ['Talk'] }, // only drawn anew
])(
  'a finger on "Talk" that is lifted from "$now", which has come up beneath it, presses $clicks',
  async (given) => {
    onTestFinished(ignoreStrayTaps());
    const clicks: string[] = [];
    // A new `drawing` replaces the element even if the name stays, so the pressed button is off
    // the page when the finger is lifted.
    const draw = (name: string, drawing: number) => (
      <button key={drawing} type="button" style={{ width: 100 }} onClick={() => clicks.push(name)}>
        {name}
      </button>
    );
    const { redraw } = render(draw('Talk', 1));
    const place = middleOf(page.getByRole('button').element());
    await finger.down(place);
    redraw(draw(given.now, 2));
    await finger.up();
    await finger.tap(page.getByRole('button').element());
    // The whole list is compared after a further tap, so a click wrongly let through by the
    // lifting would show up too.
    await expect.poll(() => clicks).toEqual([...given.clicks, given.now]);
  },
);
