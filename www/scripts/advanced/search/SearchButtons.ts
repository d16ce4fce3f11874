import { elementOf } from '../core/elements';
import type { ExportButtonsConfig } from './export/ExportButtons';
import { onFirstSearch } from './onFirstSearch';

/** What the tool bar offers of a search, besides its kinds. */
export class SearchButtons {
  constructor(config: ExportButtonsConfig) {
    for (const button of [config.downloadAndExport, config.saveImage])
      elementOf(button).setAttribute('disabled', '');
    onFirstSearch(({ ExportButtons }) => new ExportButtons(config));
  }
}
