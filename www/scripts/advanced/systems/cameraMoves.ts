import { CameraMoves } from '../../api-v2/camera/CameraMoves';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { loadQuietly } from '../kit/loadLate';
import { showAlert } from '../kit/modal/showAlert';
import { getSystem } from '../state/queries';
import { progressOf } from './progress';

const prefixOf = ({ id }: Server): string => `${id}/`;
const keyOf = ({ server, id }: Camera): string => `${prefixOf(server)}${id}`;

/** Steers the cameras of all systems, also when nobody holds them any more: a stop that is lost is sent again. */
export const cameraMoves = new CameraMoves({
  keyOf,
  // A session that is lost comes back, and with it the chance to stop what it has left on the move.
  watchUse: (server) => () => {
    const system = getSystem(server.id);
    return system !== undefined && progressOf(system) !== 'idle';
  },
  onFailure: async ({ name }, answer) => {
    const late = await loadQuietly(() => import('./describeOutcome'));
    if (late) showAlert(late.describeOutcome(answer, name));
  },
  onRefusal: (_camera, refusal) => showAlert(refusal instanceof Error ? refusal.message : `${refusal}`),
});

/** Calls when a camera has got all that it was told. */
export const whenTold = (camera: Camera, proceed: () => void): void =>
  cameraMoves.whenAnswered((key) => key === keyOf(camera), proceed);

/** Stops what moves on a system, and calls when it has been told: at once, unless something has just moved there. */
export function endMoves(server: Server, proceed: () => void): void {
  const isMeant = (cameraKey: string) => cameraKey.startsWith(prefixOf(server));
  cameraMoves.stopAll(isMeant);
  cameraMoves.whenAnswered(isMeant, proceed);
}
