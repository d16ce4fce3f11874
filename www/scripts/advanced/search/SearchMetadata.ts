import { render } from 'lit-html';
import { type ContainerConfig, elementOf } from '../core/elements';
import { onFirstSearch } from './onFirstSearch';

/** The bar below the panels that sets up a search and shows what it has found. */
export class SearchMetadata {
  constructor({ container }: ContainerConfig) {
    onFirstSearch((parts) => {
      const node = elementOf(container);
      render(parts.searchFrame(), node);
      new parts.SearchBar({ node }); // shows itself before the others measure it
      new parts.SearchSelector({ node });
      new parts.SearchTimeline({ node });
      new parts.SearchMetadataContent({ node });
      new parts.VideoExportDialog();
    });
  }
}
