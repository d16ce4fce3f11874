import { publish, subscribe } from '../core/bus';
import { OwnWork } from '../core/OwnWork';
import { mode } from '../core/types';
import { isModeAllowed } from '../state/rights';
import { state } from '../state/state';

/** The list of systems is no choice of a mode. */
const own = new OwnWork();

/**
 * Chooses what the page starts with where neither the address nor the user does: live video with the first system that
 * allows it. Once the start is over, the list of systems stands in until then.
 */
export function chooseMode(): void {
  const { modes } = state;
  let isOver = false;
  let isChosen = false;
  let isAddressRead = false;
  let hasAddress = false;
  const choose = () => {
    if (isChosen || !isAddressRead) return;
    if (isModeAllowed(mode.live)) publish('modeChange', mode.live);
    else if (isOver && !modes.isStandIn) standIn();
  };
  subscribe(
    'modeChange',
    own.byOthers(() => {
      isChosen = true;
      modes.isStandIn = false;
    }),
  );
  subscribe('hashDataParsed', (isPresent) => {
    isAddressRead = true;
    if (hasAddress && !isPresent) isChosen = false; // it has turned out to name a mode that nobody may use
    hasAddress = isPresent;
    choose();
  });
  subscribe('serverLoaded', choose);
  subscribe('multipleServersLoaded', () => {
    isOver = true;
    choose();
  });
}

/** Shows the list of systems in place of what they may yet allow. */
export function standIn(): void {
  state.modes.isStandIn = true;
  own.do(() => publish('modeChange', mode.configuration));
}
