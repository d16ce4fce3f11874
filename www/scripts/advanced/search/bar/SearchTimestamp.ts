import { formatString } from '@brinmoor/localization/formatString';
import { subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { elementOf, type NodeConfig } from '../../core/elements';
import { SearchClock } from '../../core/SearchClock';
import { _ } from '../../core/texts';

const NOTHING = ['00', '00', '00'];

/** The date and time at which a search stands, by the browser's clock also where the search goes by the recorder's. */
export class SearchTimestamp {
  constructor({ node }: NodeConfig) {
    const display = elementOf(node);
    display.textContent = `${formatString(_('{0}/{1}/{2}'), NOTHING)} ${formatString(_('{0}:{1}:{2}'), NOTHING)}`;
    subscribe('searchTimeUpdated', (time, isServerTime, offset) => {
      const instant = new SearchClock(isServerTime, offset).instantOf(time);
      display.textContent = `${dateString(instant)} ${timeString(instant)}`;
    });
  }
}
