/*
 * Checks the bus's promises on order, on subscriptions that change during a delivery, on parts
 * that load late and on handlers that throw. The subscriptions live in the module and outlast a
 * test, so each test ends its own, mostly by aborting a signal.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { awaitPart, countSubscriptions, MOST_MISSED, publish, subscribe, unsubscribe } from './bus';

/** Catches what the page would report as an uncaught error, which else fails the test. */
function catchErrors(): string[] {
  const texts: string[] = [];
  const onError = (event: ErrorEvent) => {
    // `reportError` in the bus raises this event on the page. Listening in the capture phase and
    // stopping it there keeps it from listeners that are added later or wait for the bubble phase.
    event.preventDefault();
    event.stopImmediatePropagation();
    // The stack is kept along with the message, so that the search for the password covers both.
    texts.push(`${event.message}\n${event.error.stack}`);
  };
  addEventListener('error', onError, { capture: true });
  onTestFinished(() => removeEventListener('error', onError, { capture: true }));
  return texts;
}

test('a message that is published from a handler is delivered before the next handler of the first', () => {
  const seen: string[] = [];
  const controller = new AbortController();
  const { signal } = controller;
  subscribe(
    'modeChange',
    (mode) => {
      seen.push(`one ${mode}`);
      publish('sideBarChange', 'maps');
    },
    signal,
  );
  subscribe('modeChange', (mode) => seen.push(`two ${mode}`), signal);
  subscribe('sideBarChange', (section) => seen.push(section), signal);

  publish('modeChange', 'live');

  expect(seen).toEqual(['one live', 'maps', 'two live']);
  controller.abort();
  expect(countSubscriptions()).toBe(0);
});

test('who subscribes during a delivery waits for the next one, and who unsubscribes is not called any more', () => {
  const late = vi.fn();
  const removed = vi.fn();
  const { signal, abort } = controllerOf(new AbortController());
  subscribe(
    'dialogShown',
    () => {
      subscribe('dialogShown', late, signal);
      unsubscribe(other);
    },
    signal,
  );
  // The handler above may name `other` before this line, since it runs only at `publish`, when the
  // constant has its value.
  const other = subscribe('dialogShown', removed);

  publish('dialogShown', 'about');

  expect(late).not.toHaveBeenCalled();
  expect(removed).not.toHaveBeenCalled();
  abort();
});

test('a part whose code comes very late hears the latest of what it has missed', () => {
  const { signal, abort } = controllerOf(new AbortController());
  const hear = vi.fn();
  const start = awaitPart();
  // The loop includes its bound and so publishes 1001 messages, with widths 0 to 1000. The first
  // is dropped, which leaves 1000 calls, the last with width 1000.
  for (let width = 0; width <= MOST_MISSED; width += 1) publish('windowResized', width, 0);
  start(() => subscribe('windowResized', hear, signal));
  expect(hear).toHaveBeenCalledTimes(MOST_MISSED);
  expect(hear).toHaveBeenLastCalledWith(MOST_MISSED, 0);
  abort();
});

const controllerOf = (controller: AbortController) => ({
  signal: controller.signal,
  // Wrapped in a function because `abort` fails when it is taken off its controller and called
  // alone.
  abort: () => controller.abort(),
});

test('a handler that fails is reported without what it was given, and holds up nobody', () => {
  const errors = catchErrors();
  const next = vi.fn();
  const { signal, abort } = controllerOf(new AbortController());
  subscribe(
    'loginWithCredentials',
    (_id, _name, password) => {
      throw new TypeError(`${password} is no password`);
    },
    signal,
  );
  subscribe('loginWithCredentials', next, signal);

  publish('loginWithCredentials', '1', 'admin', 'harbour');

  expect(next).toHaveBeenCalledWith('1', 'admin', 'harbour');
  expect(errors).toEqual([expect.stringContaining('loginWithCredentials has failed: TypeError')]);
  expect(errors.join()).not.toContain('harbour');
  abort();
});
