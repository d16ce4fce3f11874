import ServerActions from '../../actions/ServerActions';
import { formatString } from '../../libs/UiUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { Camera } from '../../types/Camera';
import { ConnectionText, ConnectionTypes } from '../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { isServerKeyForService } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import PanelStore from '../PanelStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import { getFetchProgress, getServerProgress, getServiceProgress } from './fetchProgress';
import { getServerStatus } from './Server';
import { getServiceStatus, hasListedServers } from './Service';

/** The cameras that the live page leads through. */
export const getPageableCameras = (): readonly Camera[] =>
  CameraStore.getCameras(undefined, { disabled: true, archive: true }).filter(
    (camera) => camera.hasVideo() && !camera.isSearchOnly(),
  );

/** What is known of the camera that an empty panel is waiting for. */
export type AwaitedCamera =
  | { state: 'loading' }
  /** Its recorder doesn't send it now; translated, why. It keeps its place. */
  | { state: 'missing'; reason: string };

const LOADING: AwaitedCamera = { state: 'loading' };

/**
 * Whether an empty panel of the live page will get a camera by itself: one that it is waiting for, or one of the first
 * that any recorder lists. Nothing where it is free.
 */
export function getAwaitedCamera(slot: number): AwaitedCamera | undefined {
  const serverKey = PanelStore.getAwaitedServerKey(PanelGroupTypes.live, slot);
  if (serverKey !== undefined) return findOut(serverKey);
  if (!PanelStore.isLiveUntouched()) return undefined;
  const isComing =
    getPageableCameras().length > 0 || getFetchProgress(ServerActions.fetchCameras, '').state === 'loading';
  return isComing ? LOADING : undefined;
}

/** How the recorder is doing from which a camera is to come. */
function findOut(serverKey: string): AwaitedCamera {
  const server = ServerStore.getServerByKey(serverKey);
  if (server) {
    const progress = getServerProgress(server, ServerActions.fetchCameras);
    if (progress === 'failed') return explain(server, KZ.N_('Loading has failed'));
    return progress === 'gone' ? explain(server, ConnectionText[getServerStatus(server)]) : LOADING;
  }
  const service = ServiceStore.getEnabledServices().find((each) => isServerKeyForService(serverKey, each));
  if (!service || hasListedServers(service)) return { state: 'missing', reason: KZ._('Not available') };
  if (getServiceProgress(service) === 'loading') return LOADING;
  const wantsLogin = getServiceStatus(service) === ServiceConnectionState.requiresAuth;
  return explain(
    service,
    ConnectionText[wantsLogin ? ConnectionTypes.loginRequired : ConnectionTypes.connectionFailed],
  );
}

const explain = ({ name }: { name: string }, text: string): AwaitedCamera => ({
  state: 'missing',
  reason: formatString(KZ._('{0}: {1}'), [name, KZ._(text)]),
});
