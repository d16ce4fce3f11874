import { expect, onTestFinished, test, vi } from 'vitest';
import { listenToPhone } from './listenToPhone';

/** A shell that leads back by itself while nobody listens to the button, and knows a listener by the function alone. */
function startShell() {
  const listeners = new Set<unknown>();
  vi.spyOn(document, 'addEventListener').mockImplementation(
    (_type, listener) => void listeners.add(listener),
  );
  vi.spyOn(document, 'removeEventListener').mockImplementation(
    (_type, listener) => void listeners.delete(listener),
  );
  onTestFinished(() => void vi.restoreAllMocks());
  return () => {
    // The type is ignored here, so the test must keep to a single button.
    for (const listener of listeners) (listener as EventListener)(new Event('backbutton'));
    return listeners.size === 0 ? 'led back by the phone' : 'left to the page';
  };
}

test('"Back" is left to the phone before somebody listens and after the last one has ended', () => {
  const press = startShell();
  const [one, other, late] = [vi.fn(), vi.fn(), vi.fn()];
  const [first, second, third] = [new AbortController(), new AbortController(), new AbortController()];
  expect(press()).toBe('led back by the phone');

  listenToPhone('backbutton', one, { signal: first.signal });
  listenToPhone('backbutton', other, { signal: second.signal, capture: true });
  first.abort();
  // Its signal has aborted already, so `one` must stay at 0 calls.
  listenToPhone('backbutton', one, { signal: first.signal }); // too late
  // The array is filled from left to right: the press comes first, and the counts include it.
  expect([press(), one.mock.calls.length, other.mock.calls.length]).toEqual(['left to the page', 0, 1]);
  second.abort();
  expect(press()).toBe('led back by the phone');

  // Listening must also work anew once the last listener has gone.
  listenToPhone('backbutton', late, { signal: third.signal });
  expect([press(), late.mock.calls.length]).toEqual(['left to the page', 1]);
  third.abort();
});
