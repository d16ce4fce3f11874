/*
 * Checks Button and the components built on it in a real browser, with mouse, finger and keys. The
 * tests of taps and holds go through renderButton, whose log records in order which handlers ran,
 * so a handler that runs twice or a click that travels too far shows up as an extra entry. The
 * other tests look at marks, colours and sizes that depend on the style sheets, some of them with
 * enlarged text or a contrast theme.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { enlargeText } from '../../../../../test/browser/enlargeText';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { playContrastTheme } from '../../../../../test/browser/playContrastTheme';
import { render } from '../../../../../test/browser/render';
import { Button, type ButtonProps } from './Button';
import { CardButtons } from './CardButtons';
import { IconButton } from './IconButton';
import { TextButton } from './TextButton';

/** A button in a form that lies in something which can be clicked. */
function renderButton(props: Partial<ButtonProps> = {}) {
  // Props given by a test come last and replace the handlers, so an explicit undefined takes a
  // handler away. An entry form would mean that the button had submitted the form around it.
  const log: string[] = [];
  const note = (name: string) => () => void log.push(name);
  render(
    // biome-ignore lint/a11y: what matters is where the click goes on to
    <div onClick={note('around')}>
      <form onSubmit={note('form')}>
        <Button label="Search" onTap={note('tap')} onTapHold={note('hold')} {...props}>
          Search
        </Button>
      </form>
    </div>,
  );
  return { button: page.getByRole('button').element() as HTMLElement, log };
}

// Here seen is what a single press logs. The press reaches around only where Button returns before
// it stops the event, which it does when disabled or without onTap. A disabled button carries
// aria-disabled, not the native attribute, so its clicks still happen and travel on.
test.each([
  { what: 'calls its handler, and nothing around it', props: {}, seen: ['tap'] },
  { what: 'does so without feedback', props: { disableAction: true }, seen: ['tap'] },
  { what: 'goes on when it is disabled', props: { disabled: true }, seen: ['around'] },
  { what: 'goes on without a handler', props: { onTap: undefined }, seen: ['around'] },
])('the tap of a button $what', async ({ props, seen }) => {
  const { button, log } = renderButton(props);
  await userEvent.click(button, { force: true });
  await finger.tap(button);
  // The click of a finger may come after the tap has returned. Waiting for the second entry keeps
  // the order mouse, finger, key.
  await expect.poll(() => log.length).toBeGreaterThan(1);
  button.focus();
  await userEvent.keyboard('{Enter}');
  expect(log).toEqual([seen, seen, seen].flat());
});

test.each([
  { what: 'calls its handler, and makes no tap', props: {}, seen: ['hold'] },
  { what: 'is a slow tap without a handler', props: { onTapHold: undefined }, seen: ['tap'] },
  { what: 'calls nothing when it is disabled', props: { disabled: true }, seen: ['around'] },
])('a hold of a button $what', async ({ props, seen }) => {
  const { button, log } = renderButton(props);
  // The mouse stays down for 600 milliseconds. While disabled, Button passes on no hold handler,
  // so what is left is an ordinary click that goes on to around.
  await userEvent.click(button, { delay: 600, force: true });
  expect(log).toEqual(seen);
});

test('a slow finger taps a button once, also on phones, which make no click of a long touch', async () => {
  const { button, log } = renderButton({ onTapHold: undefined });
  await finger.hold(button);
  // Stops the browser's own clicks on the window, in the capture phase, before they reach the
  // button. The second tap can then come only from a click made by script, while the first hold
  // shows that the two kinds don't add up to two taps.
  const actLikePhone = (event: MouseEvent) => event.isTrusted && event.stopPropagation();
  window.addEventListener('click', actLikePhone, true);
  onTestFinished(() => window.removeEventListener('click', actLikePhone, true));
  await finger.hold(button);
  expect(log).toEqual(['tap', 'tap']);
});

test('a tap gives up the focus, and a key keeps it', async () => {
  const { button, log } = renderButton();
  await userEvent.click(button);
  expect(button).not.toHaveFocus();
  button.focus();
  await userEvent.keyboard(' ');
  expect(button).toHaveFocus();
  // The hold handler leaves the focus alone where the button matches :focus-visible, as it does
  // after a key.
  await userEvent.keyboard('{ContextMenu}');
  expect(log).toEqual(['tap', 'tap', 'hold']);
  expect(button).toHaveFocus();
});

test('a button is marked as pressed at once, until the finger lifts or moves on', async () => {
  const { button } = renderButton();
  const place = middleOf(button);
  await finger.down(place);
  // Read without waiting, since the mark has to be there at once; its removal below may take a
  // moment.
  expect(button).toHaveAttribute('data-pressed');
  await finger.up();
  await expect.element(button).not.toHaveAttribute('data-pressed');

  await finger.down(place);
  // Moving 30 pixels aside takes the mark away although the finger is still down.
  await finger.move({ x: place.x + 30, y: place.y });
  expect(button).not.toHaveAttribute('data-pressed');
  await finger.up();
});

test('an icon button that is not displayed shows no badge either', () => {
  const { container, redraw } = render(
    <IconButton label="Alerts" displayBadge badgeCount={3}>
      !
    </IconButton>,
  );
  expect(container).toHaveTextContent('!3');
  redraw(<IconButton label="Alerts" display={false} displayBadge badgeCount={3} />);
  expect(container).toBeEmptyDOMElement();
});

// A count of 0 is still written out, but Badge marks it with data-none, which gives it the grey.
test.each([
  { count: 0, color: '#6d6d6d' },
  { count: 1, color: '#b21700' },
])('a count of $count stands on $color', ({ count, color }) => {
  render(<IconButton label="Alerts" displayBadge badgeCount={count} />);
  expect(page.getByText(String(count))).toHaveStyle({ backgroundColor: color });
});

test('a text button gives up the accent colour on the grey of the mouse and of the focus', async () => {
  render(<TextButton>Next</TextButton>);
  const button = page.getByRole('button');
  await button.hover();
  expect(button).toHaveStyle({ color: '#1e262b' });
  // Takes the mouse off the button, so that the accent colour returns before the focus is tried on
  // its own.
  await userEvent.hover(document.documentElement, { position: { x: 200, y: 200 } });
  expect(button).toHaveStyle({ color: '#007ac3' });
  await userEvent.tab();
  expect(button).toHaveStyle({ color: '#1e262b' });
});

test('a badge grows with its count', () => {
  enlargeText(2);
  render(
    <IconButton label="Alerts" displayBadge badgeCount={12}>
      !
    </IconButton>,
  );
  // Content that spills over makes the scroll size larger than the client size; equal sizes mean
  // that the digits fit.
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = page.getByText('12').element();
  expect([scrollWidth, scrollHeight]).toEqual([clientWidth, clientHeight]);
});

test('a text button shows all of its words, however large they are', () => {
  enlargeText(2);
  // The button inherits nowrap inside a box of 200 pixels, so doubled text would spill over unless
  // the button makes room for it.
  render(
    <div style={{ width: 200, whiteSpace: 'nowrap' }}>
      <TextButton>Try a larger demo</TextButton>
    </div>,
  );
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = page.getByRole('button').element();
  expect([scrollWidth, scrollHeight]).toEqual([clientWidth, clientHeight]);
});

test('a card shows a button without an action as disabled, and nothing without buttons', async () => {
  const action = vi.fn();
  const { container, redraw } = render(
    <CardButtons buttons={[{ text: 'Edit' }, { text: 'Close', action }]} />,
  );
  await expect.element(page.getByRole('button', { name: 'Edit' })).toHaveAttribute('aria-disabled', 'true');
  await userEvent.click(page.getByRole('button', { name: 'Close' }));
  // Called with no arguments at all: the click event isn't handed on to the action.
  expect(action).toHaveBeenCalledWith();
  redraw(<CardButtons />);
  expect(container).toBeEmptyDOMElement();
});

test('in a contrast theme, a button that is switched on still shows the focus', async () => {
  await playContrastTheme();
  const { button } = renderButton({ 'aria-pressed': true });
  // Returns a string, so before keeps the outline as it was and doesn't follow the later change.
  // The focus comes by the Tab key because a click would give it up again.
  const readFrame = () => getComputedStyle(button).outline;
  const before = readFrame();
  await userEvent.tab();
  expect(document.activeElement).toBe(button);
  expect(readFrame()).not.toBe(before);
});
