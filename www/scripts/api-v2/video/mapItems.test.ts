import { expect, test } from 'vitest';
import { mapItemFlagTypes } from '../head/itemTypes';
import { MapItemInfo } from './mapItems';

const { autocontext, mirror, outputHint } = mapItemFlagTypes;

test.each([
  { sent: undefined, flags: [] },
  { sent: 5, flags: [autocontext, outputHint] },
  { sent: 0xff, flags: [autocontext, mirror, outputHint] },
])('a map item sent with the flags $sent holds $flags', ({ sent, flags }) => {
  expect(new MapItemInfo('771', '0x1f', 1, 0, 10, 20, null, 0, sent).flags).toEqual(flags);
});
