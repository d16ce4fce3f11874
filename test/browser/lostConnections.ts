import { expect, vi } from 'vitest';
import PanelActions from '../../www/scripts/ovra.app.bundle/actions/PanelActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import { UxConstants } from '../../www/scripts/ovra.app.bundle/libs/UxConstants';
import { getServerStatus } from '../../www/scripts/ovra.app.bundle/stores/aggregators/Server';
import CameraStore from '../../www/scripts/ovra.app.bundle/stores/CameraStore';
import PanelStore from '../../www/scripts/ovra.app.bundle/stores/PanelStore';
import ServerStore from '../../www/scripts/ovra.app.bundle/stores/ServerStore';
import { type connectSite, nextTurn } from './connectedSite';
import { nextAction } from './nextAction';
import '../../www/scripts/ovra.app.bundle/utils/managers/renewLogins';

const { keepAlive } = UxConstants.interval;

/** Log-ins to a recorder and to the web service itself, as `takeRequests` tells them. */
export const LOGIN = 'POST login.web';
export const EXTERNAL_LOGIN = 'POST auth.web';

export const goOnline = () => window.dispatchEvent(new Event('online'));
export const getLiveSpeed = () => PanelStore.getPlaybackSpeeds().live;
export const getStates = () => ServerStore.getServers().map(getServerStatus);
export const logInsOf = (requests: readonly string[]) =>
  requests.filter((line) => line === LOGIN || line === EXTERNAL_LOGIN);

/** What `connectSite` gives. */
export type Site = Awaited<ReturnType<typeof connectSite>>;

/** Shows a camera of the first recorder on the live page, and one of its details page. */
export function watchVideo() {
  const [camera] = CameraStore.getCameras();
  for (const id of ['live', 'editView']) PanelActions.setCamera({ id, slot: 0, camera });
}

export async function pauseAndResume({ phone }: Pick<Site, 'phone'>) {
  phone.pause();
  await nextTurn();
  phone.resume();
  await nextTurn();
}

/** Starts a refresh that gets no further than the log-ins to the recorders, until "login.web" is released. */
export async function startSlowRefresh({ demo }: Site) {
  await demo.hold('login.web');
  goOnline();
  await expect.poll(() => demo.requests('login.web')).toHaveLength(ServerStore.getServers().length);
}

/** Lets the next session checks go out, and waits for one that fails. */
export async function failCheck() {
  const failure = nextAction(ServerActions.checkSessionError);
  vi.advanceTimersByTime(keepAlive);
  await failure;
  await nextTurn();
}
