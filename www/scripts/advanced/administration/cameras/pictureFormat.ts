import { videoStandards } from '../../../api-v2/head/deviceTypes';
import type { CameraResolution } from '../../../api-v2/video/Camera';

type Size = { width: number; height: number };

/** How the sizes of old video are called, by the video standard of their device. */
const broadcastFormats: Readonly<Record<number, Readonly<Record<string, string>>>> = {
  [videoStandards.ntsc]: { '352x240': 'CIF', '704x240': '2CIF', '704x480': '4CIF' },
  [videoStandards.pal]: { '352x288': 'CIF', '704x288': '2CIF', '704x576': '4CIF' },
};

const broadcastFormatOf = ({ width, height }: CameraResolution, videoStandard: number) =>
  broadcastFormats[videoStandard]?.[`${width}x${height}`];

export const resolutionText = (resolution: CameraResolution, videoStandard: number): string =>
  broadcastFormatOf(resolution, videoStandard) ?? `${resolution.width}x${resolution.height}`;

/** In pixels, where the page leaves the preview no height of its own. */
const USUAL_HEIGHT = 400;
const BROADCAST_SIZE: Size = { width: 400, height: 300 };
const SHAPE = 4 / 3;

/** The size of a camera's preview in the room that there is. Old video isn't enlarged beyond what it has. */
export function previewSize(
  { width, height }: Size,
  resolution: CameraResolution | null,
  videoStandard: number,
): Size {
  if (resolution && broadcastFormatOf(resolution, videoStandard)) return BROADCAST_SIZE;
  const room = height || USUAL_HEIGHT;
  return width / room > SHAPE
    ? { width: Math.round(room * SHAPE), height: room }
    : { width, height: Math.round(width / SHAPE) };
}
