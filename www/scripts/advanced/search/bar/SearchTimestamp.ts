import { formatString } from '@brinmoor/localization/formatString';
import { subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { elementOf, type NodeConfig } from '../../core/elements';
import { SearchClock } from '../../core/SearchClock';
import { _ } from '../../core/texts';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';

const NOTHING = ['00', '00', '00'];

/** The date and time at which a search stands, by the browser's clock also where the search goes by the recorder's. */
export class SearchTimestamp {
  constructor({ node }: NodeConfig) {
    const display = elementOf(node);
    const clear = () => {
      display.textContent = `${formatString(_('{0}/{1}/{2}'), NOTHING)} ${formatString(_('{0}:{1}:{2}'), NOTHING)}`;
    };
    clear();
    const show = (time: Date, clock: SearchClock) => {
      const instant = clock.instantOf(time);
      display.textContent = `${dateString(instant)} ${timeString(instant)}`;
    };
    subscribe('searchTimeUpdated', (time, isServerTime, offset) =>
      show(time, new SearchClock(isServerTime, offset)),
    );
    subscribe('searchInputsSet', () => {
      if (!state.searched) clear(); // its system has been disconnected
    });
    // While the user drags the pointer, the panels show the frames of these times.
    subscribe('updateSearchFramesForTime', (time) => show(time, getSearchClock()));
  }
}
