import type * as KZWEB2 from '../../../api-v2';
import { getListingState } from '../../actions/listings';
import { hasRefusedLogin } from '../../actions/refusedLogins';
import ServerActions from '../../actions/ServerActions';
import { remember } from '../../libs/flux/remember';
import { formatString } from '../../libs/UiUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { type Camera, getListedKey } from '../../types/Camera';
import { ConnectionText, ConnectionTypes } from '../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { isServerKeyForService } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import PanelStore from '../PanelStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import { getFetchProgress, getServerProgress, getServiceProgress } from './fetchProgress';
import { onlyAllowed } from './may';
import { getServerStatus } from './Server';
import { getServiceStatus, hasListedServers } from './Service';

/** The cameras that the live page leads through. One that has no video for a while keeps its place. */
export const getPageableCameras = (): readonly Camera[] =>
  onlyAllowed('listCameras', CameraStore.getCameras(undefined, { disabled: true, archive: true }));

/** The same for panels that have become free. On a page of them, those come first that follow it. */
export function getNextCameras(): readonly Camera[] {
  const cameras = getPageableCameras();
  const last = PanelStore.getPassing() === 'page' && PanelStore.getCameras(PanelGroupTypes.live).at(-1);
  const next = cameras.findIndex(({ key }) => last && key === getListedKey(last.camera)) + 1;
  return [...cameras.slice(next), ...cameras.slice(0, next)];
}

/** What is known of the camera that an empty panel is waiting for. */
export type AwaitedCamera =
  | { state: 'loading' }
  /** Its recorder doesn't send it now; translated, why. It keeps its place. */
  | { state: 'missing'; reason: string };

const LOADING: AwaitedCamera = { state: 'loading' };

/**
 * What an empty panel of the live page will get by itself: the camera that it is waiting for, or one of the first that any
 * recorder lists. Nothing where it is free.
 */
export function getAwaitedCamera(slot: number): AwaitedCamera | undefined {
  const serverKey = PanelStore.getAwaitedServerKey(PanelGroupTypes.live, slot);
  if (serverKey !== undefined) return findOut(serverKey);
  if (!PanelStore.isLiveUntouched()) return undefined;
  const state = getFirstListState();
  if (state === 'failed') return reportMissing(KZ._('Loading has failed'));
  return state === 'loading' ? LOADING : undefined;
}

/** How far any recorder has come with the first cameras of a live page that fills itself. All of its panels ask. */
const getFirstListState = remember(() =>
  getPageableCameras().length > 0 || ServerStore.getEnabledServers().some(isListDoubted)
    ? 'loading'
    : getFetchProgress(ServerActions.fetchCameras, '').state,
);

/** A recorder that has just started may list no cameras, or not all. */
const isListDoubted = (server: KZWEB2.Server) =>
  getListingState(server, ServerActions.fetchCameras) === 'doubted';

/** How the recorder is doing from which a camera is to come. */
function findOut(serverKey: string): AwaitedCamera {
  const server = ServerStore.getServerByKey(serverKey);
  if (server) {
    const progress = getServerProgress(server, ServerActions.fetchCameras);
    if (progress === 'failed') return explain(server, KZ.N_('Loading has failed'));
    if (progress === 'gone') return explain(server, ConnectionText[getServerStatus(server)]);
    return progress === 'loading' || isListDoubted(server) ? LOADING : reportMissing(KZ._('Not available'));
  }
  const service = ServiceStore.getEnabledServices().find((each) => isServerKeyForService(serverKey, each));
  if (!service || hasListedServers(service)) return reportMissing(KZ._('Not available'));
  if (getServiceProgress(service) === 'loading') return LOADING;
  const wantsLogin = getServiceStatus(service) === ServiceConnectionState.requiresAuth;
  return explain(
    service,
    ConnectionText[wantsLogin ? ConnectionTypes.loginRequired : ConnectionTypes.connectionFailed],
  );
}

const explain = (peer: { name: string }, text: string) => reportMissing(describe(peer, text));
const describe = ({ name }: { name: string }, text: string) =>
  formatString(KZ._('{0}: {1}'), [name, KZ._(text)]);

const reportMissing = (reason: string): AwaitedCamera => ({ state: 'missing', reason });

/** Why a camera that a panel still has plays no more, where its recorder has refused a new log-in; translated. */
export function explainRefusal({ serverKey }: Camera): string | undefined {
  const server = ServerStore.getServerByKey(serverKey);
  return server && hasRefusedLogin(server)
    ? describe(server, ConnectionText[getServerStatus(server)])
    : undefined;
}
