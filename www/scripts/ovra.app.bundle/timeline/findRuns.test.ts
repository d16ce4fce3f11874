/*
 * Checks which columns of the strip are marked as recorded, by drawing the runs as a line of text.
 * Stretches in minutes become a metadata item, findRuns turns that into runs for a view of twelve
 * columns, and these are painted as "f" for what is recorded all the time, "e" for an event and
 * "-" for nothing. A failing case can thus be read column by column.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { MetadataItem, MetadataItemType, MetadataTypes } from '../libs/search/Metadata';
import { Camera } from '../types/Camera';
import { findRuns } from './findRuns';

const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1');
const camera = new Camera(new KZWEB2.Camera(recorder, 1));

/** In minutes. */
type Stretch = [kind: 'freeRun' | 'motion' | 'alarm', start: number, end: number];

/**
 * Motion and alarm differ in their flag, but both have to come out as events.
 */
const readItem = (stretches: readonly Stretch[]) =>
  new MetadataItem(
    camera,
    MetadataItemType.video,
    stretches.map(([kind, start, end]) => ({
      source: camera,
      start: new Date(start * 60_000),
      end: new Date(end * 60_000),
      types: [],
      activeFlag: MetadataTypes[kind],
      isAvailable: kind !== 'alarm', // what lies in cold storage is drawn, too
    })),
  );

/** Each character stands for a column of a minute, from minute 100 on. */
function draw(stretches: readonly Stretch[], narrowest = 1): string {
  // The view covers minutes 100 to 112, so minute 103 is column 3.
  const view = { interval: 0, msPerColumn: 60_000, first: 100, columns: 12 };
  const columns = Array.from({ length: view.columns }, () => '-');
  for (const { kind, start, end } of findRuns(readItem(stretches), view, narrowest)) {
    // The end of a run is exclusive, as fill expects it.
    columns.fill(kind === 'freeRun' ? 'f' : 'e', start, end);
  }
  return columns.join('');
}

// With a narrowest of 3, the motion at minute 98 is stretched over columns -2 to 0, and only its
// last column is in view. With 2, the gap of one minute from 103 to 104 is filled, while the three
// minutes from 106 to 109 stay open.
test.each<{ name: string; stretches: Stretch[]; narrowest?: number; columns: string }>([
  {
    name: 'recordings reach over both edges',
    stretches: [
      ['freeRun', 0, 103],
      ['motion', 103, 105],
      ['freeRun', 108, 500],
    ],
    columns: 'fffee---ffff',
  },
  {
    name: 'events lie over what was recorded all the time, in whatever order they come',
    stretches: [
      ['alarm', 102, 103],
      ['freeRun', 90, 200],
      ['motion', 106, 108],
    ],
    columns: 'ffefffeeffff',
  },
  {
    name: 'nothing is too short to be seen',
    stretches: [
      ['motion', 98, 98.2],
      ['motion', 103.1, 103.2],
      ['alarm', 109.1, 109.2],
    ],
    narrowest: 3,
    columns: 'e--eee---eee',
  },
  {
    name: 'gaps that nobody could see are filled',
    stretches: [
      ['motion', 101, 103],
      ['motion', 104, 106],
      ['motion', 109, 111],
    ],
    narrowest: 2,
    columns: '-eeeee---ee-',
  },
  { name: 'all of it lies elsewhere', stretches: [['motion', 50, 90]], columns: '------------' },
])('$name: $columns', ({ stretches, narrowest, columns }) => {
  expect(draw(stretches, narrowest)).toBe(columns);
});
