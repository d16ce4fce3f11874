/*
 * Presses a button that is guarded by `useGuardedPress` and checks which presses reach its action.
 * Accepted ones are collected in `sent`, `change` redraws the controls with other offers, and
 * `aria-disabled` shows whether a guard still waits. A test therefore awaits `isFree` before a
 * press that should count, and leaves that out where the press should come too early.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { playHabit } from '../../../../../test/browser/playHabit';
import { render } from '../../../../../test/browser/render';
import { tellNoTimeOfKeys } from '../../../../../test/inside/habits/keys';
import { TextButton } from '../buttons/TextButton';
import { useGuardedPress } from './useGuardedPress';

type Sent = string[];

function Control({ offer, sent }: { offer: string; sent: Sent }) {
  const [isBusy, setBusy] = useState(false);
  const act = () => {
    sent.push(offer);
    setBusy(true);
    queueMicrotask(() => setBusy(false)); // a refusal that comes at once
  };
  // While busy, the control is disabled. When that ends, the guard starts a new wait although the
  // offer is the same.
  const press = useGuardedPress(offer, isBusy ? undefined : act);
  return <TextButton {...press}>{offer}</TextButton>;
}

/** A column of controls: each keeps its element when its offer changes. */
function renderControls(...first: string[]) {
  const sent: Sent = [];
  // The key is the last word: "Lock gate" and "Unlock gate" share the element of "gate", while
  // "Unlock door" has its own. The tall filler gives the box something to scroll.
  const draw = (offers: readonly string[]) => (
    <div style={{ height: 150, overflow: 'auto' }}>
      {offers.map((offer) => (
        <div key={offer.split(' ').at(-1)}>
          <Control offer={offer} sent={sent} />
        </div>
      ))}
      <div style={{ height: 1000 }} />
    </div>
  );
  const { redraw, container } = render(draw(first));
  return { sent, container, change: (...offers: string[]) => redraw(draw(offers)) };
}

/**
 * Without `exact`, "Lock gate" would also find "Unlock gate", which contains it.
 */
const control = (name: string) => page.getByRole('button', { name, exact: true });
/** In the very turn of what came before, however busy the machine is. */
function tapAtOnce(name: string) {
  const element = control(name).element();
  element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  element.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
}
const isFree = (name: string) => expect.element(control(name)).not.toHaveAttribute('aria-disabled');

test('a control takes no press that began before anybody could read what it does', async () => {
  const { sent, change } = renderControls('Lock gate');
  tapAtOnce('Lock gate');
  expect(sent).toEqual([]);
  await isFree('Lock gate');
  tapAtOnce('Lock gate');
  await new Promise((resolve) => setTimeout(resolve)); // the refusal has come
  // The wait has begun anew with the refusal, so this tap adds no second entry.
  tapAtOnce('Lock gate');
  // `splice(0)` also empties the list, so that the next check starts from nothing.
  expect(sent.splice(0)).toEqual(['Lock gate']);

  await isFree('Lock gate');
  change('Unlock gate');
  tapAtOnce('Unlock gate');
  expect(sent).toEqual([]);

  await isFree('Unlock gate');
  await finger.down(middleOf(control('Unlock gate').element()));
  change('Lock gate');
  // The control is free again when the finger is lifted, but the press began before `freeAt` and
  // is still refused.
  await isFree('Lock gate');
  await finger.up(); // a slow finger means what it saw when it went down
  expect(sent).toEqual([]);
  await finger.tap(control('Lock gate').element());
  expect(sent).toEqual(['Lock gate']);
});

test('a control that has come into the place of another one waits, but not after scrolling', async () => {
  const { sent, container, change } = renderControls('Unlock gate', 'Unlock door', 'Unlock shed');
  await isFree('Unlock door');
  // The door keeps its element and its offer; only its move upwards makes it wait.
  change('Unlock door', 'Unlock shed');
  tapAtOnce('Unlock door');
  expect(sent).toEqual([]);
  await isFree('Unlock door');

  container.firstElementChild?.scrollTo(0, 40);
  // No `isFree` comes before this tap, since scrolling must not start a wait.
  await finger.tap(control('Unlock shed').element());
  expect(sent).toEqual(['Unlock shed']);
});

test('a key that repeats is one press, and a screen reader needs none', async () => {
  const { sent } = renderControls('Lock gate');
  await isFree('Lock gate');
  control('Lock gate').element().focus();
  // Enter goes down four times and up once; the repeats are kept from clicking.
  await userEvent.keyboard('{Enter>4/}');
  expect(sent.splice(0)).toEqual(['Lock gate']);
  await isFree('Lock gate');
  await userEvent.keyboard(' ');
  expect(sent.splice(0)).toEqual(['Lock gate']);
  await isFree('Lock gate');
  // `click()` sends no press before it, so the guard judges it by the present time.
  (control('Lock gate').element() as HTMLElement).click();
  expect(sent).toEqual(['Lock gate']);
});

test('a control takes the keys of a phone that does not say when they went down', async () => {
  // Taken as it is, a time of 0 would lie before the end of any wait, and no key would ever be
  // accepted.
  playHabit(tellNoTimeOfKeys);
  const { sent } = renderControls('Lock gate');
  await isFree('Lock gate');
  control('Lock gate').element().focus();
  await userEvent.keyboard('{Enter}');
  expect(sent).toEqual(['Lock gate']);
});
