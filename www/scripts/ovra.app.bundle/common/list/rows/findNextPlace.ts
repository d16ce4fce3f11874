/**
 * Where a key leads in a list, as long as there is more in that direction.
 * @param screenful how many rows fit on the screen
 */
export function findNextPlace(
  key: string,
  place: number,
  count: number,
  screenful: number,
): number | undefined {
  const steps: Record<string, number> = {
    ArrowDown: 1,
    ArrowUp: -1,
    PageDown: Math.max(1, screenful),
    PageUp: -Math.max(1, screenful),
    Home: -count,
    End: count,
  };
  const step = steps[key];
  if (step === undefined) return undefined;
  const next = Math.min(Math.max(place + step, 0), count - 1);
  return next === place ? undefined : next;
}
