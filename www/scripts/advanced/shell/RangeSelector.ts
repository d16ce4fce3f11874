import type { Place } from '../core/elements';
import type { SelectorName } from '../core/messages';

export type RangeSelectorConfig = {
  name: SelectorName;
  increase: Place;
  decrease: Place;
  input: Place;
  initialValue: number;
  incrementAmount?: number;
  minValue: number;
  maxValue: number;
};

/** A number between two bounds, with a button for each direction. */
export class RangeSelector {
  constructor(readonly config: RangeSelectorConfig) {}
}
