import type { Source } from '@brinmoor/renderer';
import { maxBy, minBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';
import { NetworkSpeeds } from '../../types/NetworkSpeeds';
import { getEffectiveSpeed } from '../device/deviceNetwork';

/** The size of a camera whose recorder doesn't tell. */
const USUAL_SIZE = { width: 640, height: 480 };

/** Frames a second of a camera whose recorder doesn't tell: it must not pass for a cheap one. */
const MOST_FRAMES = 30;

/** A stream fills its panel with so many pixels for each that is seen. Nobody sees the difference, and the next size may be twice that. */
const FILLING = 0.9;

type Size = { width: number; height: number };

/**
 * The stream that a live panel plays: the smallest one that fills it. On a slow network that is the cheapest one, and a camera that
 * can be steered plays its largest one on any, since it must be seen where it goes.
 *
 * @param width, height in which the whole picture would be seen, in pixels of the display
 */
export function getBestLiveSource(sources: Source[], width: number, height: number): Source | undefined {
  const ofPtzCameras = sources.filter(({ userdata }) => userdata instanceof KZWEB2.Camera && userdata.ptz);
  if (ofPtzCameras.length > 0) return bestPtzSource(filterBestTech(ofPtzCameras));
  const remaining = filterBestTech(sources);
  // All others are slow, or nobody knows.
  const isFast = getEffectiveSpeed() === NetworkSpeeds.cell_4g;
  return isFast ? findFilling(remaining, { width, height }) : minBy(remaining, getQualityIndex);
}

/** H.264, or else JPEG from a socket, or else whatever there is. */
function filterBestTech(sources: Source[]): Source[] {
  const h264 = sources.filter(({ type }) => type === 'video/x-kzws-H264');
  if (h264.length > 0) return h264;
  const sockets = sources.filter(({ src }) => src.startsWith('ws'));
  return sockets.length > 0 ? sockets : sources;
}

const sizeOf = ({ width, height }: Source): Size => (width && height ? { width, height } : USUAL_SIZE);

const pixelsOf = (source: Source): number => sizeOf(source).width * sizeOf(source).height;

/** More than any quality. */
const QUALITY_STEPS = 16;

/** What a stream costs: above all its pixels a second, and among equals the quality of its pictures. */
const getQualityIndex = (source: Source): number =>
  pixelsOf(source) * (source.fps > 1 ? source.fps : MOST_FRAMES) * QUALITY_STEPS + (source.quality ?? 0);

const bestPtzSource = (sources: Source[]): Source | undefined => {
  const most = Math.max(...sources.map(pixelsOf));
  return maxBy(
    sources.filter((source) => pixelsOf(source) === most),
    ({ fps }) => fps,
  );
};

/** How far a stream's shape is from that of the panel. */
const aspectRatioDifference = (source: Source, { width, height }: Size): number =>
  Math.abs(sizeOf(source).width / sizeOf(source).height - width / height);

/** Of equals the first: a camera's own streams come before those of its children. */
function findFilling(sources: Source[], panel: Size): Source | undefined {
  const fromLargest = sources.toSorted(
    (one, other) =>
      pixelsOf(other) - pixelsOf(one) ||
      other.fps - one.fps ||
      (one.quality ?? 0) - (other.quality ?? 0) ||
      aspectRatioDifference(one, panel) - aspectRatioDifference(other, panel),
  );
  const [largest] = fromLargest;
  if (!largest) return undefined;
  // Bars at two sides leave less to fill.
  const { width, height } = sizeOf(largest);
  const scale = Math.min(panel.width / width, panel.height / height) * FILLING;
  const fills = (source: Source) =>
    sizeOf(source).width >= width * scale && sizeOf(source).height >= height * scale;
  const pixels = Math.min(...fromLargest.filter(fills).map(pixelsOf));
  return fromLargest.find((source) => fills(source) && pixelsOf(source) === pixels) ?? largest;
}

/**
 * The recording that a panel plays: from the preferred place, if it has one. A recorder can make its pictures as small as
 * the panel, and sixteen whole ones would keep a phone waiting.
 */
export function getBestSearchSource(sources: Source[], preferred: CameraSourceType): Source | undefined {
  const wantsCloud = preferred === CameraSourceTypes.cloudArchive;
  const there = sources.filter(({ key }) => (key === 'cloud-drive-mp4') === wantsCloud);
  const offered = there.length > 0 ? there : sources;
  return offered.find(({ key }) => key === 'http-polling-transcoded-jpeg') ?? offered[0];
}
