import { type End, replace } from './replace';

/** Up to Safari 17 or so, the time that is heard is divided by the sample rate, and so near 0 for ever. */
export function tellNoHeardTime(): End {
  const { getOutputTimestamp } = AudioContext.prototype;
  return replace(AudioContext.prototype, 'getOutputTimestamp', {
    value(this: AudioContext) {
      const { contextTime = 0, performanceTime } = getOutputTimestamp.call(this);
      return { contextTime: contextTime / this.sampleRate, performanceTime };
    },
  });
}
