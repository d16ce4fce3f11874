import type { CameraMoves } from '../../api-v2/camera/CameraMoves';
import type { Server } from '../../api-v2/Server';

/** There once something has come that can steer a camera. Until then, none has been moved. */
let moves: CameraMoves | undefined;

/** Has log-ins and log-outs reach the moves of all cameras, whose code comes with what steers. */
export function provideMoves(provided: CameraMoves): void {
  moves = provided;
}

/** Stops what moves on a system that is about to be left, and calls when it stands still. */
export function endMoves({ id }: Server, proceed: () => void): void {
  if (moves) moves.endAll((cameraKey) => cameraKey.startsWith(`${id}/`), proceed);
  else proceed();
}

/** Stops the cameras of all systems. */
export const stopMoves = (): void => moves?.stopAll(() => true);

/** Sends lost stops again, under the new log-in of their system. */
export const resumeMoves = (server: Server): void => moves?.resume(server);
