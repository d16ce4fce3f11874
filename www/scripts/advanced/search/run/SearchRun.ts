import { publish } from '../../core/bus';
import { state } from '../../state/state';

/** Searches the recordings of a system, plays what it has found, and tells everybody of it. */
export class SearchRun {
  /** The search bar is there, and search mode has been entered. */
  begin(): void {
    publish('searchModeChanged', state.modes.search);
  }
}
