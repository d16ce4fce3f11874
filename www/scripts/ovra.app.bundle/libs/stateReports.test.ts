/*
 * Checks how requests for states age, with time moved on by hand. The reports live in the module
 * and outlast a test, so each test uses keys of its own.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { sleepThrough } from '../../../../test/browser/sleepThrough';
import { askForState, isStateCurrent } from './stateReports';

test('after a sleep of the device, no state counts as the present one before it is asked for again', () => {
  const isKnown = (...keys: string[]) => keys.map(isStateCurrent);
  askForState().answer('gate');
  const slow = askForState();
  expect(isKnown('gate')).toEqual([true]);

  sleepThrough(60_000);
  // Accepted, as nothing newer is known of the door, but its age counts from the question before
  // the sleep.
  slow.answer('door');
  const request = askForState();
  expect(isKnown('gate', 'door')).toEqual([false, false]);
  request.answer('door');
  expect(isKnown('gate', 'door')).toEqual([false, true]);
});

test('a state that was long on its way is as old as the question, whatever others have told meanwhile', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const slow = askForState();
  vi.advanceTimersByTime(10_000);
  askForState().answer('window');
  slow.answer('lift');
  expect(['window', 'lift'].map(isStateCurrent)).toEqual([true, true]);
  // The lift was now asked for 16 seconds ago, the window only 6.
  vi.advanceTimersByTime(6000);
  expect(['window', 'lift'].map(isStateCurrent)).toEqual([true, false]);
});
