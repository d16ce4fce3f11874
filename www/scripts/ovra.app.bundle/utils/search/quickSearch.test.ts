/*
 * Runs a quick search against a recorder whose clock is five minutes ahead, and reads the span
 * from the payload of the search action that follows.
 */
import { expect, test } from 'vitest';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { seeLive } from '../../../../../test/browser/seeLive';
import SearchActions from '../../actions/SearchActions';
import { searchLast } from './quickSearch';

test('the last minute ends now by the clock of the recorder, by which its recordings lie', async () => {
  const lead = 5 * 60_000;
  const { camera } = connectRecorder();
  seeLive(camera(1), lead);
  const searched = nextAction(SearchActions.getSearch);
  const now = Date.now();
  searchLast(60, [camera(1)]);
  const { start, end } = Object((await searched).payload);
  // A precision of -2 allows a difference below 50 ms, for the time that passes between the two
  // readings of the clock.
  expect(end - now).toBeCloseTo(lead, -2);
  expect(end - start).toBe(60_000);
});
