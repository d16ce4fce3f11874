/*
 * Runs followRetrieval on fake timers against a scripted list of answers, and checks how often it
 * asks, what it passes on and what the user reads. Failed questions and a status that is still
 * under way have to keep it asking. The first final status ends the questions, and brings up an
 * alert only where frames are missing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { SearchStatusType } from '../../../api-v2/head/states';
import { SearchStatus } from '../../../api-v2/video/searchRecords';
import { followRetrieval } from './followRetrieval';

beforeEach(() => void vi.useFakeTimers());
// An alert left in the document would spoil the next case, which expects none halfway through.
afterEach(() => {
  document.querySelector<HTMLElement>('dialog button')?.click();
  vi.useRealTimers();
});

const { unknown, complete, errorSpace, errorUnknown } = SearchStatusType;

const failure = undefined;
const underWay = new SearchStatus(unknown, 10, 200);

// 37 of 200 frames are 18.5%, which is rounded down to 18. With 0 of 0 the share is set to 0
// rather than divided.
test.each([
  {
    what: 'no more room',
    answer: new SearchStatus(errorSpace, 37, 200),
    told: 'The first 18% of the search',
  },
  { what: 'no frames', answer: new SearchStatus(errorUnknown, 0, 0), told: 'The first 0% of the search' },
  { what: 'nothing missing', answer: new SearchStatus(complete, 200, 200), told: undefined },
])('where there is $what, only the web service says so, and the user hears it once', ({ answer, told }) => {
  // The final answer stands there twice, so that a fifth question would be answered too and show
  // up in the count.
  const answers = [failure, underWay, failure, answer, answer];
  const search = new KZWEB2.Search('7');
  const asked = vi.spyOn(search, 'getStatus').mockImplementation((callback) => {
    const status = answers.shift();
    callback(new KZWEB2.ResponseStatus(status !== undefined), status);
  });
  const heard = vi.fn();
  followRetrieval(search, new AbortController().signal, heard);
  // The first question goes out at once, the next after 2 and 4 seconds, so three answers are used
  // up by now and none is final.
  vi.advanceTimersByTime(2 * 2000);
  expect(document.querySelector('dialog')).toBeNull();
  vi.advanceTimersByTime(10_000);
  expect(asked).toHaveBeenCalledTimes(4);
  expect(heard.mock.calls.map(([isSuccess]) => isSuccess)).toEqual([false, true, false, true]);
  const alert = document.querySelector('dialog');
  if (told) expect(alert?.textContent).toContain(told);
  else expect(alert).toBeNull();
});
