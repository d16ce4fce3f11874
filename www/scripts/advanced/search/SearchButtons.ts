import type { ExportButtonsConfig } from './export/ExportButtons';
import { onFirstSearch } from './onFirstSearch';

/** What the tool bar offers of a search, besides its kinds. */
export class SearchButtons {
  constructor(config: ExportButtonsConfig) {
    onFirstSearch(({ ExportButtons }) => new ExportButtons(config));
  }
}
