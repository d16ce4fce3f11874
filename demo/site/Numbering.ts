import { type ClipName, ownClips, streamClips } from '../clips/clips';
import type { Camera, Recorder } from './records';

/**
 * Has every picture of a web service's cameras tell whose it is. H.264 can't, so each camera that sends it gets a clip with
 * numbers of its own, unless there are more such cameras than clips. Where a camera sends several streams of true sizes, those stay.
 */
export class Numbering {
  readonly #given = { main: 0, further: 0, analogue: 0 };

  number({ cameras }: Recorder): void {
    for (const camera of cameras) {
      camera.isNumbered = true;
      if (camera.clip) camera.clip = this.#nextClip(camera);
    }
  }

  #nextClip({ clip, parent, hasHalfLines }: Camera): ClipName | undefined {
    if (clip && streamClips.includes(clip)) return clip;
    const kind = hasHalfLines ? 'analogue' : parent === undefined ? 'main' : 'further';
    return ownClips[kind][this.#given[kind]++ % ownClips[kind].length];
  }
}
