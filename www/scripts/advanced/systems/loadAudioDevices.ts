import { pauseAfter } from '@brinmoor/renderer/parts';
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { ask } from './ask';
import { keepKnown } from './keepKnown';

/** After so many refusals, the system has none to list. */
const ATTEMPTS = 5;

/** Fetches the microphones and speakers of a loaded system. No panel needs them, and so they are asked for last. */
export async function loadAudioDevices(system: SystemRecord): Promise<void> {
  const { server } = system;
  const { sessionId } = server;
  const isWanted = () => system.loaded && server.sessionId === sessionId;
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const answer = await ask<[AudioDevice[]]>('detail', isWanted, (callback) =>
      server.getAudioDevices(callback),
    );
    if (!answer || !isWanted()) return;
    const [status, devices = []] = answer;
    if (status.success) {
      system.audio = keepKnown(system.audio, devices, (known, listed) => Object.assign(known, listed));
      publish('serverAudioInputsLoaded', system);
      return;
    }
    await new Promise((resolve) => setTimeout(resolve, pauseAfter(attempt)));
  }
}
