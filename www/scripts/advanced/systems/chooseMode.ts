import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { isModeAllowed } from '../state/permissions';

/**
 * Chooses what the page starts with where neither the address nor the user does: live video with the first system that
 * allows it, or else the list of systems once the start is over.
 */
export function chooseMode(): void {
  let isOver = false;
  let isChosen = false;
  let isAddressRead = false;
  let hasAddress = false;
  const choose = () => {
    if (isChosen || !isAddressRead) return;
    if (isModeAllowed(mode.live)) publish('modeChange', mode.live);
    else if (isOver) publish('modeChange', mode.configuration);
  };
  subscribe('modeChange', () => {
    isChosen = true;
  });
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
