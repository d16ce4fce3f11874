import { expect, test } from 'vitest';
import { sleepThrough } from '../../../../test/browser/sleepThrough';
import { askForState, isStateCurrent } from './stateReports';

test('after a sleep of the device, no state counts as the present one before it is asked for again', () => {
  const isKnown = (...keys: string[]) => keys.map(isStateCurrent);
  askForState().answer('gate');
  const slow = askForState();
  expect(isKnown('gate')).toEqual([true]);

  sleepThrough(60_000);
  slow.answer('door');
  const request = askForState();
  expect(isKnown('gate', 'door')).toEqual([false, false]);
  request.answer('door');
  expect(isKnown('gate', 'door')).toEqual([false, true]);
});
