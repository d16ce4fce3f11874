/*
 * Tests what stops the making of the icon font: glyphs and drawings that don't match by name, and
 * shapes other than paths and circles.
 */
import { expect, test } from 'vitest';
import { checkDrawings } from './checkDrawings.ts';
import { outlineDrawing } from './outlineDrawing.ts';

test('a glyph without a drawing and a drawing without a use are named', () => {
  // Neither order nor the repeated "mic" matters, as names are compared as sets.
  expect(() => checkDrawings(['door', 'mic', 'mic'], ['mic', 'door'])).not.toThrow();
  expect(() => checkDrawings(['door', 'mic'], ['mic', 'tree'])).toThrow(
    'The icon font cannot be made: "door" has no drawing, no icon uses "tree".',
  );
});

test('a drawing with a shape that would be lost is refused', () => {
  const drawing = '<svg fill="none" stroke="black"><rect width="24" height="24"/></svg>';
  expect(() => outlineDrawing(drawing)).toThrow('not of <rect>');
});
