/*
 * Checks the slider's arithmetic through plain function calls, with no page drawn. The tables
 * share the four ranges, and toBe compares exactly, so a remainder such as 0.30000000000000004
 * fails.
 */
import { expect, test } from 'vitest';
import { percentOf, snapToStep, valueAfterKey } from './sliderRange';

const percent = { min: 0, max: 100, step: 1 };
const tenths = { min: 0, max: 1, step: 0.1 };
/**
 * The step does not divide the range: the stops are 1, 5, 9 and then the end, 10. A value of 6.9
 * lies 1.475 steps above 1, which rounds to one step and gives 5.
 */
const uneven = { min: 1, max: 10, step: 4 };
/**
 * The share is 0 divided by 0 here, and NaN is not above 0, so the place is 0.
 */
const single = { min: 5, max: 5, step: 1 };

test.each([
  { range: percent, value: 49.6, snapped: 50 },
  { range: percent, value: -3, snapped: 0 },
  { range: percent, value: 103, snapped: 100 },
  { range: tenths, value: 0.31, snapped: 0.3 },
  { range: uneven, value: 6.9, snapped: 5 },
  { range: uneven, value: 10, snapped: 10 },
  { range: single, value: 5.2, snapped: 5 },
])('$value becomes $snapped in steps of $range.step up to $range.max', ({ range, value, snapped }) => {
  expect(snapToStep(range, value)).toBe(snapped);
});

test.each([
  { range: uneven, value: 5.5, place: 50 },
  { range: uneven, value: 0, place: 0 },
  { range: uneven, value: 11, place: 100 },
  { range: single, value: 5, place: 0 },
])('$value stands at $place% of $range.min to $range.max', ({ range, value, place }) => {
  expect(percentOf(range, value)).toBe(place);
});

test.each([
  { key: 'ArrowRight', value: 51 },
  { key: 'ArrowUp', value: 51 },
  { key: 'ArrowLeft', value: 49 },
  { key: 'ArrowDown', value: 49 },
  { key: 'PageUp', value: 60 },
  { key: 'PageDown', value: 40 },
  { key: 'Home', value: 0 },
  { key: 'End', value: 100 },
  { key: 'Tab', value: undefined },
])('$key leads from 50 to $value', ({ key, value }) => {
  expect(valueAfterKey(percent, 50, key)).toBe(value);
});
