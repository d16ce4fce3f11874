import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { SearchStatusType } from '../../../api-v2/head/states';
import { SearchStatus } from '../../../api-v2/video/searchRecords';
import { followRetrieval } from './followRetrieval';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  document.querySelector<HTMLElement>('dialog button')?.click();
  vi.useRealTimers();
});

const { errorSpace, errorUnknown } = SearchStatusType;

test.each([
  {
    what: 'no more room',
    status: new SearchStatus(errorSpace, 37, 200),
    told: 'The first 18% of the search',
  },
  { what: 'no frames', status: new SearchStatus(errorUnknown, 0, 0), told: 'The first 0% of the search' },
  { what: 'no answer', status: undefined, told: 'An error occurred while retrieving the search status.' },
  { what: 'no search any more', status: undefined, isLost: true, told: undefined },
])('where there is $what, the user hears what can be played, and once', ({ status, isLost, told }) => {
  const life = new AbortController();
  const search = new KZWEB2.Search('7');
  const asked = vi.spyOn(search, 'getStatus').mockImplementation((callback) => {
    callback(new KZWEB2.ResponseStatus(status !== undefined), status);
  });
  followRetrieval(search, life.signal, () => {});
  vi.advanceTimersByTime(2000);
  if (isLost) life.abort();
  vi.advanceTimersByTime(10_000);
  expect(asked).toHaveBeenCalledOnce();
  const alert = document.querySelector('dialog');
  if (told) expect(alert?.textContent).toContain(told);
  else expect(alert).toBeNull();
});
