/*
 * Passes the calls that steer sound on to the listeners and speakers of a site; clock and piece
 * length are set as plain properties.
 */
import type { Site } from '../Site';
import type { SoundSteering } from './SoundSteering';

export const steerSound = ({ listeners, speakers }: Site): SoundSteering => ({
  openSounds: () => listeners.count,
  pauseSound: () => listeners.pause(),
  resumeSound: () => listeners.resume(),
  disturbSound: (fault) => listeners.disturb(fault),
  setSoundClock(rate) {
    listeners.clock = rate;
  },
  setSoundPieces(bytes) {
    listeners.pieceLength = bytes;
  },
  talkBack: () => speakers.played(),
});
