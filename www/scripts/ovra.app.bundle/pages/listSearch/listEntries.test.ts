/*
 * Tests how recorded stretches become list entries and how those are sorted. Stretches are written
 * as short texts, which find turns into a search result and describe turns back, so that each case
 * reads as text against text. Both count seconds from the same moment, 1e9 ms, and have to be
 * changed together.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { Metadata } from '../../libs/search/Metadata';
import { Camera } from '../../types/Camera';
import { type ListSearchSortOption, ListSearchSortOptions } from '../../types/ListSearchSortOptions';
import { listEntries, sortEntries } from './listEntries';

/**
 * The flags as a recorder gives them. They differ from the types of the entries, for which the
 * next line has the names.
 */
const BITS: Readonly<Record<string, number>> = { free: 0, alarm: 0x40, motion: 0x80, unknown: 0x01 };
/**
 * The index is the activeFlag of an entry: 1 is an alarm, 2 is motion.
 */
const TYPES = ['', 'alarm', 'motion', 'free'];
const server = new KZWEB2.Server(new KZWEB2.Service('https://gate.example'), 'Gate', '1');

/** What a search has found of some cameras, each given as "motion 0-5, alarm 5-9" in seconds. */
function find(...cameras: readonly string[]): Metadata {
  const found = cameras.map((stretches, id) => {
    const items = stretches.split(', ').map((stretch) => {
      // Splits at blanks and hyphens: "motion 6.001-9" gives "motion", "6.001" and "9", and the
      // plus signs below make numbers of the last two.
      const [type = '', start = 0, end = 0] = stretch.split(/[ -]/);
      return new KZWEB2.MetadataItem(new Date(1e9 + 1e3 * +start), new Date(1e9 + 1e3 * +end), BITS[type]);
    });
    return new KZWEB2.MetadataInformation(new KZWEB2.Camera(server, id), items);
  });
  const sources = found.flatMap(({ instance }) => (instance ? new Camera(instance) : []));
  // The span begins at second 0 of the texts and reaches far beyond their last one, so no stretch
  // is cut off.
  return Metadata.fromSourceData(new Date(1e9), new Date(2e9), sources, new KZWEB2.Metadata(found));
}

const describe = (entries: ReturnType<typeof listEntries>) =>
  entries
    .map(({ activeFlag, start, end }) => {
      // Undoes the sum in find: 1,000,006,001 ms becomes 6.001.
      const [from, to] = [start, end].map((time) => (time.getTime() - 1e9) / 1e3);
      return `${TYPES[activeFlag]} ${from}-${to}`;
    })
    .join(', ');

// Stretches of one type join over a gap of up to one second: 5 to 6 does, 5 to 6.001 does not. A
// free stretch in between does no harm, but an alarm or an unknown type keeps the two apart,
// though the unknown one is not listed itself.
test.each([
  { found: 'motion 0-5, motion 6-9', listed: 'motion 0-9' },
  { found: 'motion 0-5, motion 6.001-9', listed: 'motion 0-5, motion 6.001-9' },
  { found: 'motion 0-5, free 5-6, motion 6-9', listed: 'motion 0-9' },
  { found: 'motion 0-5, alarm 5-6, motion 6-9', listed: 'motion 0-5, alarm 5-6, motion 6-9' },
  { found: 'motion 0-5, unknown 5-6, motion 6-9', listed: 'motion 0-5, motion 6-9' },
  { found: 'unknown 0-5, unknown 5-6, free 6-9', listed: '' },
  // As long as the longest of them, in whatever order they come.
  { found: 'motion 0-9, motion 1-3', listed: 'motion 0-9' },
  { found: 'motion 6-9, motion 0-5', listed: 'motion 0-9' },
])('$found is listed as $listed', ({ found, listed }) => {
  expect(describe(listEntries(find(found)))).toBe(listed);
});

// Within one camera these two would join, as there is no gap at all between them.
test('what two cameras have recorded stays apart, though the one goes on where the other ends', () => {
  expect(describe(listEntries(find('motion 0-5', 'motion 5-9')))).toBe('motion 0-5, motion 5-9');
});

const { start, end, duration, type } = ListSearchSortOptions;

// Equal entries keep their order in both directions, so down is not always up read backwards. By
// start, the alarm and the motion that both begin at 2 stay in this order either way. By type, the
// same goes for the two motions. Ends of 4, 6 and 9 and durations of 2, 4 and 9 have no ties and
// turn around fully.
test.each<{ option: ListSearchSortOption; up: string; down: string }>([
  { option: start, up: 'motion 0-9, alarm 2-4, motion 2-6', down: 'alarm 2-4, motion 2-6, motion 0-9' },
  { option: end, up: 'alarm 2-4, motion 2-6, motion 0-9', down: 'motion 0-9, motion 2-6, alarm 2-4' },
  { option: duration, up: 'alarm 2-4, motion 2-6, motion 0-9', down: 'motion 0-9, motion 2-6, alarm 2-4' },
  { option: type, up: 'alarm 2-4, motion 2-6, motion 0-9', down: 'motion 2-6, motion 0-9, alarm 2-4' },
])('by $option it goes $up, and back $down', ({ option, up, down }) => {
  // One camera for each stretch, so that they overlap without being joined.
  const entries = listEntries(find('alarm 2-4', 'motion 2-6', 'motion 0-9'));
  expect([false, true].map((isReversed) => describe(sortEntries(entries, option, isReversed)))).toEqual([
    up,
    down,
  ]);
});
