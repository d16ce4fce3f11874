import { publish } from '../../core/bus';
import { tellOutside } from '../../core/outside';
import { state } from '../../state/state';
import { supportsWebSockets } from '../../state/supportsWebSockets';
import type { PageScript } from '../ConfigPage';
import { partOf } from '../partOf';

/** The settings of the client itself, which this browser keeps. Each change counts at once. */
export const start: PageScript = ({ container }) => {
  offerSoftwareDecoding(container);
  offerReplayPlaces(container);
  const place = partOf(container, '#clientSettings');
  tellOutside(({ Component }) => Component.initializeClientSettings(place));
};

/** Only video that comes through a socket needs decoding here. */
function offerSoftwareDecoding(container: HTMLElement): void {
  const { localStorageInfo } = state;
  const { videoPanel } = localStorageInfo.settings;
  const box = partOf(container, '#useSoftwareDecoding', HTMLInputElement);
  const choose = (isWanted: boolean) => {
    if (videoPanel.useSoftwareDecoding === isWanted) return;
    videoPanel.useSoftwareDecoding = isWanted;
    publish('updateLocalStorage', localStorageInfo);
  };
  if (!supportsWebSockets()) {
    choose(false);
    box.disabled = true;
    box.closest('.line')?.classList.add('disabled');
    partOf(container, '.videoPanelSettings .note').hidden = false;
  }
  box.checked = videoPanel.useSoftwareDecoding;
  box.addEventListener('change', () => choose(box.checked));
}

function offerReplayPlaces(container: HTMLElement): void {
  const { localStorageInfo } = state;
  const { quickReplay } = localStorageInfo.settings;
  const newTab = partOf(container, '#newTab', HTMLInputElement);
  const newWindow = partOf(container, '#newWindow', HTMLInputElement);
  const chosen = quickReplay.newTab ? newTab : newWindow;
  chosen.checked = true;
  partOf(container, '.quickReplaySettings').addEventListener('change', () => {
    const isInTab = newTab.checked;
    publish('restoreSavedUiState'); // another window may have stored something since
    Object.assign(quickReplay, { newTab: isInTab, newWindow: !isInTab });
    publish('updateLocalStorage', localStorageInfo);
  });
}
