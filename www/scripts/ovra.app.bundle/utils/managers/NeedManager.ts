import { hurry } from '@brinmoor/chain';
import { followReturns, hostOf, isSilent } from '@brinmoor/chain/sendInTurn';
import { PlaybackState } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import { lookFor } from '../../actions/lookFor';
import PanelActions, { type PanelPlaybackState } from '../../actions/PanelActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { recorderCameraOf } from '../../types/Camera';
import { askForNeeds } from '../askForNeeds';

/**
 * Has whatever is missing asked for at once when the user opens another page, which may need it, and what is missing of a
 * recorder or a web service when it is heard of after a silence. The same goes for lists in which somebody looks for something.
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
    askForNeeds(),
    followReturns((host, session) => runLater(() => followReturn(host, session))),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
  }
}

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/** Its video may be back before anything else. */
function followVideo({ id, slot, playbackState }: PanelPlaybackState): void {
  const { camera } = PanelStore.getCameraForSlot(id, slot) ?? {};
  const source = playbackState === PlaybackState.ok && camera ? recorderCameraOf(camera) : undefined;
  if (source && isSilent(source.server.service.url(), source.server.sessionId)) lookFor(source.server);
}

/** @param session of a recorder, which has its id as long as nobody is logged in; of the web service itself, it is empty */
function followReturn(host: string, session: string): void {
  const isThere = (service: KZWEB2.Service) => hostOf(service.url()) === host;
  const isMeant = ({ service, id, sessionId }: KZWEB2.Server) =>
    [id, sessionId].includes(session) && isThere(service);
  const returned = session
    ? ServerStore.getServers().filter(isMeant)
    : ServiceStore.getServices().filter(isThere);
  for (const source of returned) lookFor(source);
}
