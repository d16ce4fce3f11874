import { Camera } from '../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import type { PanelItem } from '../core/records';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { checkSession } from './keepAlive';
import { Link } from './Link';

/** What a system has failed to send so often, although it answers, it doesn't have. */
const MOST_FAILURES = 3;

/** Asks for the on-screen text of a camera that a panel begins to show. A digital-PTZ view has that of its camera. */
export function fetchText(panel: PanelIndex, item: PanelItem): void {
  if (!(item instanceof Camera)) return;
  const { server, sourceCamera } = item;
  let failures = 0;
  const isWanted = () =>
    failures < MOST_FAILURES &&
    getSystem(server.id) !== undefined &&
    (typeof panel === 'string' || state.currentPanelItems.items.includes(item));
  const text = new Link<[CameraOsdInfo, Camera]>({
    owner: server.id,
    watch: () => isWanted,
    send: (callback) => sourceCamera.config.getOsdInfo(callback, true),
    take: (osd) => osd && publish('cameraOsdRetrieved', osd, sourceCamera),
    async onFailure() {
      const system = getSystem(server.id);
      if (system && (await checkSession(system))) failures += 1;
    },
  });
  void text.ask();
}
