import type { Place } from '../core/elements';

/** The left column: its width, and whether it shows at all. */
export class LeftNav {
  constructor(readonly config: { node: Place; title: Place }) {}
}
