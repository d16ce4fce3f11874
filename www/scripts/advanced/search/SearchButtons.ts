import { elementOf, type Place } from '../core/elements';

type SearchButtonsConfig = { container: Place; downloadAndExport: Place; saveImage: Place };

/** Exports what a search has found, and saves the picture that is shown, from the tool bar. Nothing is found yet. */
export class SearchButtons {
  constructor({ downloadAndExport, saveImage }: SearchButtonsConfig) {
    for (const button of [downloadAndExport, saveImage]) elementOf(button).toggleAttribute('disabled', true);
  }
}
