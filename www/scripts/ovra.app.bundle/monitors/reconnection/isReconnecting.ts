import { playbackSuspension } from '../../utils/managers/suspensions';

/** Whether the connections are about to be refreshed, or being refreshed. */
export const isReconnecting = (): boolean =>
  playbackSuspension.isSuspended('paused') || playbackSuspension.isSuspended('refreshing');
