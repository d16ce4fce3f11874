import { formatString } from '@brinmoor/localization/formatString';
import { deviceClock, isTwofold } from '@brinmoor/recordings';
import { subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';

const NOTHING = ['00', '00', '00'];

/** The date and time at which a search stands, by the browser's clock also where the search is read by the recorder's. */
export class SearchTimestamp {
  constructor({ node }: NodeConfig) {
    const display = elementOf(node);
    const clear = () => {
      display.textContent = `${formatString(_('{0}/{1}/{2}'), NOTHING)} ${formatString(_('{0}:{1}:{2}'), NOTHING)}`;
    };
    clear();
    const show = (time: Date) => {
      const hasZone = getSearchClock().isOfRecorder || isTwofold(time, deviceClock);
      const zone = hasZone ? ` (${deviceClock.zoneText(time)})` : '';
      display.textContent = `${dateString(time)} ${timeString(time)}${zone}`;
    };
    subscribe('searchTimeUpdated', show);
    subscribe('searchInputsSet', () => {
      if (!state.searched) clear(); // its system has been disconnected
    });
    // While the user drags the pointer, the panels show the frames of these times.
    subscribe('updateSearchFramesForTime', show);
  }
}
