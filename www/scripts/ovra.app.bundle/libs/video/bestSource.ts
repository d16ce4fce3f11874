import type { Source } from '@brinmoor/renderer';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';

/** The stream that a live panel plays: so far the first of the best technology, whatever the size and the network. */
export const getBestLiveSource = (sources: Source[], _width: number, _height: number): Source | undefined =>
  sources.find(({ type }) => type === 'video/x-kzws-H264') ??
  sources.find(({ src }) => src.startsWith('ws')) ??
  sources[0];

/** The recording that a panel plays: from the preferred place, if it has one. */
export function getBestSearchSource(sources: Source[], preferred: CameraSourceType): Source | undefined {
  const wantsCloud = preferred === CameraSourceTypes.cloudArchive;
  return sources.find(({ key }) => (key === 'cloud-drive-mp4') === wantsCloud) ?? sources[0];
}
