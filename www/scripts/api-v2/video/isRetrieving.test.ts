import { expect, test } from 'vitest';
import { SearchStatusType } from '../head/states';
import { isRetrieving } from './isRetrieving';
import { SearchStatus } from './searchRecords';

const { unknown, complete, errorSpace } = SearchStatusType;

test.each([
  { what: 'nothing is known yet', status: unknown, frames: 0, total: 0, isExpected: true },
  { what: 'some frames are there', status: unknown, frames: 5, total: 10, isExpected: true },
  { what: 'all frames are there, though nobody says so', status: unknown, frames: 10, total: 10 },
  { what: 'the web service has found fewer than it thought', status: complete, frames: 9, total: 10 },
  { what: 'there is no space for more', status: errorSpace, frames: 5, total: 10 },
])(
  'where $what, further frames of a search are awaited: $isExpected',
  ({ status, frames, total, isExpected = false }) => {
    expect(isRetrieving(new SearchStatus(status, frames, total))).toBe(isExpected);
  },
);
