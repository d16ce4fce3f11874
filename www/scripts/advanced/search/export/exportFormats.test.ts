/*
 * Checks two pure helpers of the export dialog in tables: which formats are offered and chosen for
 * a number of selected cameras, and how a count of bytes reads.
 */
import { expect, test } from 'vitest';
import { chooseFormat, offerFormats } from './exportFormats';
import { sizeText } from './sizeText';

test.each([
  {
    formats: ['ps', 'mp4', 'eplayer', 'avi'],
    cameras: 1,
    shown: ['MP4 File', 'EXE File', 'AVI File'],
    chosen: 'eplayer',
  },
  {
    formats: ['mp4', 'ps_zip', 'psx'],
    cameras: 1,
    shown: ['MP4 File', 'PS File', 'PSX File'],
    chosen: 'mp4',
  },
  { formats: ['mp4', 'ps_zip', 'new'], cameras: 2, shown: ['PS File', 'Unknown Type'], chosen: 'ps_zip' },
  {
    formats: ['mp4', 'ps_zip', 'psx'],
    cameras: 0,
    wanted: 'psx',
    shown: ['PS File', 'PSX File'],
    chosen: 'psx',
  },
  { formats: ['psx', 'mov'], cameras: 3, wanted: 'mov', shown: ['PSX File'], chosen: 'psx' },
  { formats: ['ps', 'mov'], cameras: 3, shown: [], chosen: undefined },
])(
  'of $formats, $cameras selected cameras can have $shown',
  ({ formats, cameras, wanted, shown, chosen }) => {
    const offered = offerFormats(formats, cameras);
    expect(offered.filter(({ isVisible }) => isVisible).map(({ label }) => label)).toEqual(shown);
    // Where a case gives no wanted format, the default applies, and a hidden wish such as mov with
    // three cameras falls back to the first visible format.
    expect(chooseFormat(offered, wanted)).toBe(chosen);
  },
);

// A unit gives way only above 1024 of it, so 1024 stays in bytes, and GB is the largest even for
// 5120.
test.each([
  [0, '0 B'],
  [1024, '1024 B'],
  [1025, '1 KB'],
  [1536, '1.5 KB'],
  [1_048_577, '1 MB'],
  [5_000_000, '4.77 MB'],
  [5 * 1024 ** 4, '5120 GB'],
])('%i bytes read %s', (bytes, text) => {
  expect(sizeText(bytes)).toBe(text);
});
