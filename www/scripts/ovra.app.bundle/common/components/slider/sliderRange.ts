export type SliderRange = { min: number; max: number; step: number };

/** Where a value stands along the range, from 0 to 100. */
export function percentOf({ min, max }: SliderRange, value: number): number {
  const share = (value - min) / (max - min);
  return share > 0 ? Math.min(share, 1) * 100 : 0; // also for a range of a single value
}

/** The closest value that the handle can take. Both ends of the range can be reached, whatever the step. */
export function snapToStep({ min, max, step }: SliderRange, value: number): number {
  if (value <= min) return min;
  if (value >= max) return max;
  const stepped = min + Math.round((value - min) / step) * step;
  return Math.min(Number(stepped.toPrecision(12)), max); // three steps of 0.1 make 0.30000000000000004
}

/** Where a key moves the handle; nothing for a key that means nothing to a slider. */
export function valueAfterKey(range: SliderRange, value: number, key: string): number | undefined {
  const { min, max, step } = range;
  const page = Math.max(step, (max - min) / 10);
  switch (key) {
    case 'ArrowRight':
    case 'ArrowUp':
      return snapToStep(range, value + step);
    case 'ArrowLeft':
    case 'ArrowDown':
      return snapToStep(range, value - step);
    case 'PageUp':
      return snapToStep(range, value + page);
    case 'PageDown':
      return snapToStep(range, value - page);
    case 'Home':
      return min;
    case 'End':
      return max;
    default:
      return undefined;
  }
}
