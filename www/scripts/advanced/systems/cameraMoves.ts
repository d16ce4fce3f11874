import { CameraMoves } from '../../api-v2/camera/CameraMoves';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { loadQuietly } from '../kit/loadLate';
import { showAlert } from '../kit/modal/showAlert';

const prefixOf = ({ id }: Server): string => `${id}/`;
const keyOf = ({ server, id }: Camera): string => `${prefixOf(server)}${id}`;

/** Steers the cameras of all systems, also when nobody holds them any more: a stop that is lost is sent again. */
export const cameraMoves = new CameraMoves({
  keyOf,
  onFailure: async ({ name }, answer) => {
    const late = await loadQuietly(() => import('./describeOutcome'));
    if (late) showAlert(late.describeOutcome(answer, name));
  },
  onRefusal: (_camera, refusal) => showAlert(refusal instanceof Error ? refusal.message : `${refusal}`),
});

/** Calls when a camera has got all that it was told. */
export const whenTold = (camera: Camera, proceed: () => void): void =>
  cameraMoves.whenAnswered((key) => key === keyOf(camera), proceed);

/** Stops what moves on a system that is about to be left, and calls when it stands still. */
export function endMoves(server: Server, proceed: () => void): void {
  cameraMoves.endAll((cameraKey) => cameraKey.startsWith(prefixOf(server)), proceed);
}
