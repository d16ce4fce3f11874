import { ptzTypes } from '../../../api-v2/head/mediaTypes';
import type { Server } from '../../../api-v2/Server';
import type { Camera } from '../../../api-v2/video/Camera';
import { mode } from '../../core/types';
import { isAllowed } from '../../items/isAllowed';
import { isView } from '../../items/isView';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';

/** By systems, whether their user may turn cameras. While one is out of reach, it tells nobody, and the last answer counts. */
const rights = new WeakMap<Server, boolean>();

/** Whether nobody can move a camera, nor knows whether the user might, until its system is connected again. */
export const isAway = ({ server }: Camera): boolean => !getSystem(server.id)?.loaded;

function mayTurn(camera: Camera): boolean {
  const { server } = camera;
  if (!isAway(camera)) rights.set(server, isAllowed(server, 'ptz'));
  return rights.get(server) ?? false;
}

/**
 * Whether a camera is one for the user to move, now or as soon as its system is back in reach. A mechanical one has others who
 * look through it, and turns in live mode alone.
 */
export const isForSteering = (camera: Camera): boolean =>
  camera.ptz &&
  (isView(camera) || (camera.ptzType !== ptzTypes.none && state.modes.main === mode.live && mayTurn(camera)));

/** Whether the user may move a camera now. */
export const isSteerable = (camera: Camera): boolean => !isAway(camera) && isForSteering(camera);
