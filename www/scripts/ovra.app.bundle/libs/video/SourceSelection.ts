import { frameIntervalOf, type Source } from '@brinmoor/renderer';
import { maxBy, minBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';
import { type NetworkSpeed, NetworkSpeeds } from '../../types/NetworkSpeeds';
import { getEffectiveSpeed } from '../device/deviceNetwork';

/** The size of a camera whose recorder doesn't tell. */
const USUAL_SIZE = { width: 640, height: 480 };

/** On these the cheapest stream plays. */
const SLOW_NETWORKS: readonly NetworkSpeed[] = [
  NetworkSpeeds.unknown,
  NetworkSpeeds.cell_2g_slow,
  NetworkSpeeds.cell_2g,
];

/**
 * The stream that a live panel plays. A camera that can be steered plays its largest one on any network, since it must
 * be seen where it goes. The size of the panel plays no part, so a panel that is enlarged is sharp without a new stream.
 *
 * @param width, height those of the panel, of which only the shape counts
 */
export function getBestLiveSource(sources: Source[], width: number, height: number): Source | undefined {
  const ofPtzCameras = sources.filter(({ userdata }) => userdata instanceof KZWEB2.Camera && userdata.ptz);
  if (ofPtzCameras.length > 0) return bestPtzSource(filterBestTech(ofPtzCameras));
  const remaining = filterBestTech(sources);
  const speed = getEffectiveSpeed();
  if (SLOW_NETWORKS.includes(speed)) return minBy(remaining, getQualityIndex);
  return bestSourceForNetwork(remaining, width / height, speed);
}

/** H.264, or else JPEG from a socket, or else whatever there is. */
function filterBestTech(sources: Source[]): Source[] {
  const h264 = sources.filter(({ type }) => type === 'video/x-kzws-H264');
  if (h264.length > 0) return h264;
  const sockets = sources.filter(({ src }) => src.startsWith('ws'));
  return sockets.length > 0 ? sockets : sources;
}

const sizeOf = ({ width, height }: Source) => (width && height ? { width, height } : USUAL_SIZE);

/** In a second. A stream that doesn't tell its frame rate must not pass for a slow one. */
function getPixelRate(source: Source): number {
  const { width, height } = sizeOf(source);
  return (width * height * 1000) / frameIntervalOf(source);
}

/** More than any quality. */
const QUALITY_STEPS = 16;

/** What a stream costs: above all its pixels a second, and among equals the quality of its pictures. */
const getQualityIndex = (source: Source): number =>
  getPixelRate(source) * QUALITY_STEPS + (source.quality ?? 0);

const bestPtzSource = (sources: Source[]): Source | undefined => {
  const pixelsOf = (source: Source) => sizeOf(source).width * sizeOf(source).height;
  const most = Math.max(...sources.map(pixelsOf));
  return maxBy(
    sources.filter((source) => pixelsOf(source) === most),
    ({ fps }) => fps,
  );
};

/** How far a stream's shape is from that of the panel. */
const aspectRatioDifference = (source: Source, ratio: number): number =>
  Math.abs(sizeOf(source).width / sizeOf(source).height - ratio);

/** Of equals the first: a camera's own streams come before those of its children. */
function bestSourceForNetwork(sources: Source[], ratio: number, speed: NetworkSpeed): Source | undefined {
  const isFast = speed === NetworkSpeeds.cell_4g;
  return sources.toSorted((one, other) => {
    const pixels = getPixelRate(other) - getPixelRate(one);
    const cost = getQualityIndex(one) - getQualityIndex(other);
    return (
      (isFast && pixels) || cost || aspectRatioDifference(one, ratio) - aspectRatioDifference(other, ratio)
    );
  })[0];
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
