import type * as KZWEB2 from '../../api-v2';
import { getServerKey } from '../types/StoreUtils';
import { addFarewell, afterFarewells } from './farewells';
import { endMoves } from './ptzMoves';

/**
 * Tells a recorder that its session is over, as soon as the cameras that the session has set in motion stand still, and
 * the log-ins to its devices have ended that must.
 */
export function endSession(server: KZWEB2.Server, callback?: KZWEB2.Callback): void {
  const session = server.snapshot(); // the recorder may forget its session while the cameras stop
  const key = getServerKey(server);
  const answered = new Promise<void>((resolve) => {
    const end = () =>
      session.endSession((status) => {
        resolve();
        callback?.(status);
      });
    endMoves(key, () => afterFarewells(key, end));
  });
  addFarewell(key, answered);
}
