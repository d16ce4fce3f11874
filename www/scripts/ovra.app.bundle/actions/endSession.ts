import type * as KZWEB2 from '../../api-v2';
import { getServerKey } from '../types/StoreUtils';
import { addFarewell } from './farewells';
import { afterMoves, stopMoves } from './ptzMoves';

/** Tells a recorder that its session is over, as soon as the cameras that the session has set in motion stand still. */
export function endSession(server: KZWEB2.Server, callback?: KZWEB2.Callback): void {
  const session = server.snapshot(); // the recorder may forget its session while the cameras stop
  stopMoves(getServerKey(server));
  const answered = new Promise<void>((resolve) => {
    afterMoves(getServerKey(server), () =>
      session.endSession((status) => {
        resolve();
        callback?.(status);
      }),
    );
  });
  addFarewell(getServerKey(server), answered);
}
