import type { KeyboardEvent } from 'react';

/** Arrow keys lead from a day, month or year of the calendar to the next one in their direction. */
export function focusNeighbour({ key, target }: KeyboardEvent): void {
  if (!(target instanceof HTMLButtonElement && target.matches('.react-calendar__tile'))) return;
  const columns = target.matches('.react-calendar__month-view__days__day') ? 7 : 3;
  const toTheRight = getComputedStyle(target).direction === 'rtl' ? -1 : 1;
  const steps = new Map([
    ['ArrowLeft', -toTheRight],
    ['ArrowRight', toTheRight],
    ['ArrowUp', -columns],
    ['ArrowDown', columns],
  ]);
  const tiles = [...(target.parentElement?.querySelectorAll('button') ?? [])];
  tiles[tiles.indexOf(target) + (steps.get(key) ?? 0)]?.focus();
}
