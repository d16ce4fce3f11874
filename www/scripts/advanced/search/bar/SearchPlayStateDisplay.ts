import { subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';

/** Says how a search plays: how fast, or why it doesn't. */
export class SearchPlayStateDisplay {
  constructor({ node }: NodeConfig) {
    const display = elementOf(node);
    subscribe('updatePlayStateDisplay', (text) => {
      display.textContent = text;
    });
  }
}
