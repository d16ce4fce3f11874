import type { Place } from '../core/elements';

/** Says how many pictures a second the panels show together. */
export class FrameRate {
  constructor(readonly config: { container: Place; frameRateNode: Place }) {}
}
