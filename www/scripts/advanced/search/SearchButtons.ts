import type { Place } from '../core/elements';

/** Exports what a search has found, and saves the picture that is shown, from the tool bar. */
export class SearchButtons {
  constructor(readonly config: { container: Place; downloadAndExport: Place; saveImage: Place }) {}
}
