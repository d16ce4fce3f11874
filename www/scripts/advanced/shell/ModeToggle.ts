import type { Place } from '../core/elements';

/** Changes between live video, search and configuration. */
export class ModeToggle {
  constructor(readonly config: { live: Place; search: Place; configuration: Place }) {}
}
