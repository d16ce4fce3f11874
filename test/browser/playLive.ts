import { PlaybackState } from '@brinmoor/renderer';
import PanelActions from '../../www/scripts/ovra.app.bundle/actions/PanelActions';
import PanelStore from '../../www/scripts/ovra.app.bundle/stores/PanelStore';

/** Tells the stores that all live panels have a picture, as their players do where there are any. */
export function playLive(): void {
  for (const { slot } of PanelStore.getCameras('live'))
    if (PanelStore.getPlaybackState('live', slot) !== PlaybackState.ok)
      PanelActions.setPanelPlaybackState('live', slot, PlaybackState.ok);
}
