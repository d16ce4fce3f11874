import { CameraMoves } from '../../api-v2/camera/CameraMoves';
import type { Camera } from '../../api-v2/video/Camera';
import { showAlert } from '../kit/modal/showAlert';
import { describeOutcome } from './describeOutcome';
import { provideMoves } from './endMoves';

/** It begins with the id of the system, by which `endMoves` finds it. */
const keyOf = ({ server, id }: Camera): string => `${server.id}/${id}`;

/** Steers the cameras of all systems, also when nobody holds them any more: a stop that is lost is sent again. */
export const cameraMoves = new CameraMoves({
  keyOf,
  onFailure: ({ name }, answer) => showAlert(describeOutcome(answer, name)),
  onRefusal: (_camera, refusal) => showAlert(refusal instanceof Error ? refusal.message : `${refusal}`),
});
provideMoves(cameraMoves);

/** Calls when a camera has got all that it was told. */
export const whenTold = (camera: Camera, proceed: () => void): void =>
  cameraMoves.whenAnswered((key) => key === keyOf(camera), proceed);
