import { subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { mode } from '../../core/types';
import { state } from '../../state/state';

/** The strip below the panels that is there in search mode. */
export class SearchBar {
  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    const show = () => bar.classList.toggle('hide', state.modes.main !== mode.search);
    subscribe('modeChange', show);
    show();
  }
}
