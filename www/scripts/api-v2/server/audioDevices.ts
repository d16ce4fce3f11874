import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { AudioDevice } from '../video';
export function getAudioDevices(_server: Server, _callback: Callback<[AudioDevice[]]>): void {
  throw new Error('not built yet');
}
