/*
 * Ties the inputs of the page to the settings held in `state`. `draw` copies the settings into the
 * inputs, and `store` takes one change the other way and then draws again. Both work on the
 * `videoPanel` and `quickReplay` objects taken once at the start, so a restore has to refill these
 * objects and not replace them.
 */
import { publish, subscribe } from '../../core/bus';
import { partOf } from '../../core/elements';
import { tellOutside } from '../../core/outside';
import { state } from '../../state/state';
import { supportsWebSockets } from '../../state/supportsWebSockets';
import type { PageScript } from '../ConfigPage';

export { default as markup } from '../../../../partials/pageClient.html?raw';

/** The settings of the client itself, which this browser keeps for all its windows. Each change counts at once. */
export const start: PageScript = ({ container, ending }) => {
  const { localStorageInfo } = state;
  const { videoPanel, quickReplay } = localStorageInfo.settings;
  const decoding = partOf(container, '#useSoftwareDecoding', HTMLInputElement);
  const newTab = partOf(container, '#newTab', HTMLInputElement);
  const newWindow = partOf(container, '#newWindow', HTMLInputElement);
  const draw = () => {
    decoding.checked = videoPanel.useSoftwareDecoding;
    newTab.checked = quickReplay.newTab;
    newWindow.checked = !quickReplay.newTab;
  };
  // The change comes as a function because it has to run after the restore; made earlier, it could
  // be overwritten by what is read back.
  const store = (change: () => void) => {
    publish('restoreSavedUiState'); // another window may have stored something since
    change();
    publish('updateLocalStorage', localStorageInfo);
    draw();
  };

  if (!supportsWebSockets()) {
    // Only video that comes through a socket needs decoding here.
    if (videoPanel.useSoftwareDecoding)
      store(() => Object.assign(videoPanel, { useSoftwareDecoding: false }));
    decoding.disabled = true;
    decoding.closest('.line')?.classList.add('disabled');
    partOf(container, '.videoPanelSettings .note').hidden = false;
  }
  draw();
  subscribe('retrieveLocalStorage', draw, ending);
  decoding.addEventListener('change', () => {
    const { checked } = decoding;
    store(() => Object.assign(videoPanel, { useSoftwareDecoding: checked }));
  });
  // One listener serves both inputs, since `change` bubbles. Only `newTab` is read: when it is
  // unchecked, `newTab: false, newWindow: true` is stored, so the two are always opposites.
  partOf(container, '.quickReplaySettings').addEventListener('change', () => {
    const { checked } = newTab;
    store(() => Object.assign(quickReplay, { newTab: checked, newWindow: !checked }));
  });

  const place = partOf(container, '#clientSettings');
  tellOutside(({ Component }) => Component.initializeClientSettings(place));
};
