import type * as KZWEB2 from '../../../api-v2';
import { getAudioDeviceKey } from '../../types/StoreUtils';

/** A recording without gaps. Its ends are samples, counted from the start of the search. */
export type SoundClip = { start: number; end: number; samplesPerFrame: number };

/** What a search has found of a device, in order. Clips that touch are one, so that nothing is heard at the joint. */
export function readSoundClips(search: KZWEB2.Search, device: KZWEB2.AudioDevice): SoundClip[] {
  const key = getAudioDeviceKey(device);
  const found = search.audioInformation?.find(
    ({ audioInput }) => audioInput && getAudioDeviceKey(audioInput) === key,
  );
  const origin = search.start?.getTime() ?? Number.NaN;
  const placeOf = (time: Date) => Math.round(((time.getTime() - origin) * device.frequency) / 1000);
  const clips: SoundClip[] = [];
  const inOrder = found?.audioClipsInformation.toSorted((one, other) => +one.start - +other.start) ?? [];
  for (const { start, end, samplesPerFrame } of inOrder) {
    const last = clips.at(-1);
    const clip = { start: Math.max(placeOf(start), last?.end ?? 0), end: placeOf(end), samplesPerFrame };
    const isPlayable = clip.start < clip.end && samplesPerFrame > 0; // not so where a number is missing, either
    if (!isPlayable) continue;
    if (last?.end === clip.start && last.samplesPerFrame === samplesPerFrame) last.end = clip.end;
    else clips.push(clip);
  }
  return clips;
}
