import { expect, test } from 'vitest';
import { findNewIds } from './listedRecorders';

/** The serial numbers of recorders by their ids. */
type Serials = Readonly<Record<string, string>>;

const recorders = (serials: Serials) => Object.entries(serials).map(([id, serial]) => ({ id, serial }));

test.each<{ what: string; known: Serials; listed: Serials; ids: Serials }>([
  { what: 'an exchanged recorder', known: { 1: 'A', 2: 'B' }, listed: { 1: 'C', 2: 'B' }, ids: {} },
  { what: 'one that is listed twice', known: { 1: 'A', 2: 'A' }, listed: { 3: 'A', 4: 'A' }, ids: {} },
  {
    what: 'two in another order',
    known: { 1: 'A', 2: 'B' },
    listed: { 1: 'B', 2: 'A' },
    ids: { 1: '2', 2: '1' },
  },
  {
    what: 'one that has lost its id',
    known: { 1: 'A', 2: 'B' },
    listed: { 1: 'B' },
    ids: { 1: 'A', 2: '1' },
  },
  {
    what: 'that one once it is back',
    known: { A: 'A', 1: 'B' },
    listed: { 1: 'B', 3: 'A' },
    ids: { A: '3' },
  },
])('the new ids of $what are $ids', ({ known, listed, ids }) => {
  expect(Object.fromEntries(findNewIds(recorders(known), recorders(listed)))).toEqual(ids);
});
