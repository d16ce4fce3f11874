/*
 * Types, composes, taps and scrolls in a real browser and checks what becomes of the text, the
 * caret and the focus of `Input`. Most tests go through `Owner`: a keystroke reaches `onChange`,
 * `accept` makes something of it, and the result comes back as `value`. Where the answer has to
 * come late, or calls are recorded, a test gives `Input` a handler of its own.
 */
import { useState } from 'react';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { BasePage } from '../components/page/BasePage';
import { Scrollbars } from '../components/Scrollbars';
import { Input, type InputProps } from './Input';
import { TextInput } from './TextInput';

declare module 'vitest/browser' {
  interface CDPSession {
    /** Shows letters that are not finished yet, as the keyboards of many languages do. */
    send(method: 'Input.imeSetComposition', letters: Composition): Promise<void>;
    /** Finishes them. */
    send(method: 'Input.insertText', letters: { text: string }): Promise<void>;
  }
}
type Composition = { text: string; selectionStart: number; selectionEnd: number };

const compose = (text: string) =>
  cdp().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });

/**
 * Looked up anew on each call. A password field does not have the role of a textbox, so the test
 * for it asks the container instead.
 */
const field = () => page.getByRole('textbox').element() as HTMLInputElement;

/** An owner that holds what `accept` makes of each text. */
function Owner({
  accept = (text) => text,
  value = '',
  ...input
}: Partial<InputProps> & { accept?: (text: string) => string }) {
  // `value` only starts the state. `onChange` stands behind the spread below, so one that is
  // handed to `Owner` is never called.
  const [text, setText] = useState(value);
  return (
    <Input type="text" label="Name" {...input} value={text} onChange={(typed) => setText(accept(typed))} />
  );
}

describe('while somebody types', () => {
  test.each([
    { owner: 'takes the text', accept: undefined, shown: 'Dock 12' },
    { owner: 'makes capitals of it', accept: (text: string) => text.toUpperCase(), shown: 'DOCK 12' },
  ])('the caret stays where it is when the owner $owner', async ({ accept, shown }) => {
    render(<Owner value="Dock 2" accept={accept} autoFocus />);
    expect(field().selectionStart).toBe(6);
    // The arrow takes the caret from 6 to 5, and the "1" brings it back to 6. Writing "DOCK 12"
    // over "Dock 12" would by itself send the caret to the end, at 7.
    await userEvent.keyboard('{ArrowLeft}1');
    expect(field()).toMatchObject({ value: shown, selectionStart: 6, selectionEnd: 6 });
  });

  test('no letter is lost when the owner answers late, and its own text still counts', async () => {
    const told: string[] = [];
    const draw = (value: string) => (
      <Input type="text" value={value} autoFocus onChange={(text) => void told.push(text)} />
    );
    const { redraw } = render(draw(''));
    await userEvent.keyboard('abc');
    expect(told).toEqual(['a', 'ab', 'abc']);
    // All three letters are in the field before the first answer comes. By then "a" is out of
    // date, and writing it would lose "bc".
    for (const answer of told) {
      redraw(draw(answer));
      expect(field().value).toBe('abc');
    }
    redraw(draw(''));
    expect(field().value).toBe('');
  });

  test('what the owner refuses goes when the field is left', async () => {
    render(<Owner value="1234" accept={(text) => text.slice(0, 4)} autoFocus />);
    await userEvent.keyboard('5');
    // The owner cuts "12345" to the "1234" that it already holds, so `value` does not change and
    // the effect in `Input` does not run again. The text is put right on leaving.
    field().blur();
    expect(field().value).toBe('1234');
  });

  test('letters that take several keys are composed in peace', async () => {
    // Every answer differs from what was typed, so one that is written back too early shows. Old
    // full stops go first, or they would pile up.
    render(<Owner accept={(text) => `${text.replaceAll('.', '')}.`} autoFocus />);
    for (const letters of ['ㅎ', '하', '한']) await compose(letters);
    expect(field().value).toBe('한');
    await cdp().send('Input.insertText', { text: '한' });
    await expect.poll(() => field().value).toBe('한.');
  });
});

test('a password never stands in the attributes of the page', async () => {
  const { container } = render(<Owner type="password" value="correct horse" />);
  expect(container.querySelector('input')?.value).toBe('correct horse');
  // `innerHTML` contains attributes but not the `value` property, so the password may be in the
  // one and not in the other.
  expect(container.innerHTML).not.toContain('correct horse');
});

test.each([
  { platform: 'Android', hasFocus: true },
  { platform: 'iOS', hasFocus: false },
] as const)('on $platform a field takes the focus by itself: $hasFocus', ({ platform, hasFocus }) => {
  // Has to come before `render`, because `Input` asks for the type of the device while it renders.
  startFakePhone({ device: { platform } });
  render(<Owner autoFocus />);
  expect(document.activeElement === field()).toBe(hasFocus);
});

test('a touch elsewhere ends the typing, one on another field goes on there', async () => {
  const left = vi.fn();
  const { container } = render(
    <>
      <Input type="text" formKey="first" autoFocus onBlur={left} />
      <Input type="email" formKey="second" onBlur={left} />
      <p style={{ padding: 100 }}>Elsewhere</p>
    </>,
  );
  const [first, second] = container.querySelectorAll('input');
  const elsewhere = page.getByText('Elsewhere').element();
  if (!first || !second) throw new Error('There are two fields.');
  await finger.tap(second);
  await expect.poll(() => document.activeElement).toBe(second);
  expect(left.mock.calls).toEqual([['', 'first']]);
  await finger.tap(elsewhere);
  await expect.poll(() => document.activeElement).toBe(document.body);
  expect(left.mock.calls).toEqual([
    ['', 'first'],
    ['', 'second'],
  ]);
});

test('a finger that scrolls ends the typing once it lifts', async () => {
  render(
    <>
      <Owner autoFocus />
      <p style={{ height: 3000 }}>Elsewhere</p>
    </>,
  );
  await finger.slide({ x: 100, y: 300 }, { x: 100, y: 250 }, { x: 100, y: 200 });
  await expect.poll(() => window.scrollY).toBeGreaterThan(0);
  // The finger is still down: the page has scrolled, but `listenToTouchElsewhere` waits for
  // `touchend`.
  expect(document.activeElement).toBe(field());
  await finger.up();
  await expect.poll(() => document.activeElement).toBe(document.body);
});

test('the soft keyboard does not cover the field that is typed into', async () => {
  const { innerWidth, innerHeight } = window;
  // Registered before the size changes, so that later tests get the old one back even if this one
  // fails.
  onTestFinished(() => page.viewport(innerWidth, innerHeight));
  render(
    <div style={{ position: 'fixed', inset: 0 }}>
      <BasePage>
        <Scrollbars>
          <div style={{ height: innerHeight - 100 }} />
          <Owner autoFocus />
          <div style={{ height: 500 }} />
        </Scrollbars>
      </BasePage>
    </div>,
  );
  // Half the height stands for an open keyboard. In a window 800 high the field starts at least
  // 700 down, which is out of sight once 400 are left. The block below it leaves room to scroll.
  await page.viewport(innerWidth, innerHeight / 2);
  await expect.poll(() => field().getBoundingClientRect().bottom).toBeLessThanOrEqual(window.innerHeight);
});

test('a screen reader says the name of a field, its helper text and whether it is wrong', () => {
  const { redraw } = render(<TextInput label="Address" helperText="A URL or an IP address." />);
  const address = page.getByRole('textbox', { name: 'Address' });
  expect(address).toHaveAccessibleDescription('A URL or an IP address.');
  expect(address).toBeValid();
  redraw(<TextInput label="Address" helperText="This is no address." hasError />);
  expect(address).toHaveAccessibleDescription('This is no address.');
  expect(address).toBeInvalid();
});
