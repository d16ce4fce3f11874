import { Layout, LayoutSlot } from '../../api-v2/video/Layout';
import { layouts } from '../core/layouts';
import { panelCount } from '../core/limits';
import { isRecord, listOf } from '../core/values';
import { fieldsOf, indexOf, textOf } from './fields';

/** Finer grids would give panels of a few pixels. */
const MOST_CELLS = 100;
/** Width to height of one cell: what lies beyond would be a line. */
const FLATTEST_CELL = 10;

/** A layout of the tool bar by its place in their list, or any other one as a whole. */
export function readLayout(value: unknown): Layout | undefined {
  if (!isRecord(value)) return layouts[indexOf(value, layouts.length) ?? -1];
  const width = sizeOf(value.width, MOST_CELLS);
  const height = sizeOf(value.height, MOST_CELLS);
  const found = listOf(value.slots);
  if (!width || !height || found.length === 0 || found.length > panelCount) return undefined;

  const slots = found.flatMap((slot) => readSlot(slot, width, height) ?? []);
  if (slots.length < found.length) return undefined; // the panels behind the bad one would have other numbers
  const { name, aspectRatio, ws } = value;
  return new Layout(textOf(name), width, height, slots.length, slots, ratioOf(aspectRatio), ws === true);
}

function readSlot(value: unknown, columns: number, rows: number): LayoutSlot | undefined {
  const { top, left, width, height } = fieldsOf(value);
  const row = indexOf(top, rows);
  const column = indexOf(left, columns);
  if (row === undefined || column === undefined) return undefined;
  const wide = sizeOf(width, columns - column);
  const high = sizeOf(height, rows - row);
  return wide && high ? new LayoutSlot(row, column, wide, high) : undefined;
}

/** A number of cells, at least one. */
const sizeOf = (value: unknown, most: number): number | undefined => indexOf(value, most + 1) || undefined;

const ratioOf = (value: unknown): number | undefined =>
  typeof value === 'number' && value <= FLATTEST_CELL && value >= 1 / FLATTEST_CELL ? value : undefined;
