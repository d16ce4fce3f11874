import { clamp } from 'es-toolkit';
import { publish } from '../core/bus';
import { selectorBounds } from '../core/limits';
import { type Mode, mode, type Sidebar, type Sort, sidebar, sort } from '../core/types';
import { readList, writeList } from './localStore';

/** How the user has arranged the page: the sizes, the order of the lists, and the selector that was changed last. */

type Sorting = readonly [mode: Mode, section: Sidebar, order: Sort];

const COLUMN = 'leftNavSizeChange';

/** Has everybody arrange the page as it was. What has been damaged in storage is left out. */
export function restoreArrangement(): void {
  for (const width of readList(COLUMN).filter(isSize).toReversed()) publish('changeLeftNavSize', width);
  const [height, dialogWidth] = readList('triggerDialogSizeChange');
  if (isSize(height) && isSize(dialogWidth)) publish('changeTriggerDialogSize', height, dialogWidth);
  for (const sorting of readSortings()) publish('sortSidebarSection', ...sorting);
  const [name, value] = readList('rangeSelectorChanged');
  if ((name === 'quality' || name === 'size') && isSize(value)) {
    const { minValue, maxValue } = selectorBounds[name];
    publish('setRangeSelector', name, clamp(value, minValue, maxValue));
  }
}

/** A hidden column is 0 wide. Behind that stands the width with which it comes back. */
export function storeColumn(width: number): void {
  writeList(COLUMN, width > 0 ? [width] : [0, ...readList(COLUMN).slice(-1)]);
}

/** Each section of each mode has one entry, whose place it keeps. */
export function storeSorting(...[changed, section, order]: Sorting): void {
  const sortings = readSortings();
  const index = sortings.findIndex(([one, other]) => one === changed && other === section);
  const sorting: Sorting = [changed, section, order];
  writeList('sidebarSectionSorted', index < 0 ? [...sortings, sorting] : sortings.with(index, sorting));
}

const readSortings = (): Sorting[] => readList('sidebarSectionSorted').filter(isSorting);

const isSorting = (value: unknown): value is Sorting =>
  Array.isArray(value) &&
  value.length === 3 &&
  Object.values<unknown>(mode).includes(value[0]) &&
  Object.values<unknown>(sidebar).includes(value[1]) &&
  Object.values<unknown>(sort).includes(value[2]);

const isSize = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0;
