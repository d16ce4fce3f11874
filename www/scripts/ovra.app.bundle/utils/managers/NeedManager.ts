import { hurry } from '@brinmoor/chain';
import { PlaybackState } from '@brinmoor/renderer';
import PanelActions, { type PanelPlaybackState } from '../../actions/PanelActions';
import { seeVideoOf } from '../../actions/presence';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { recorderCameraOf } from '../../types/Camera';

/**
 * Has whatever is missing asked for at once when the user opens another page, which may need it, and what is missing of a
 * recorder when its video begins.
 */
export class NeedManager {
  #page = getPage();
  readonly #unsubscribes = [
    ApplicationStore.listen(() => {
      if (getPage() === this.#page) return;
      this.#page = getPage();
      runLater(() => hurry());
    }),
    appFlux.listenTo(PanelActions.setPanelPlaybackState, (change) => runLater(() => followVideo(change))),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
  }
}

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

function followVideo({ id, slot, playbackState }: PanelPlaybackState): void {
  const { camera } = PanelStore.getCameraForSlot(id, slot) ?? {};
  const source = playbackState === PlaybackState.ok && camera ? recorderCameraOf(camera) : undefined;
  if (source) seeVideoOf(source.server);
}
