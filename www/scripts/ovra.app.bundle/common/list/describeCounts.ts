import { formatString } from '../../libs/UiUtils';

/** Translated, with "{0}" for the number. */
type Counted = { count: number; one: string; many: string };

/** Says what a row holds, as in "2 cameras, 1 audio device". What there is none of is left out. */
export const describeCounts = (...kinds: readonly Counted[]): string =>
  kinds
    .filter(({ count }) => count > 0)
    .map(({ count, one, many }) => formatString(count > 1 ? many : one, [count]))
    .join(', ');
