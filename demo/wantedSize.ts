import { cameraFormats } from '../www/scripts/api-v2/head/mediaTypes';
import type { PictureSize } from './cameraPictures';
import type { Size } from './frameNumbers';
import { Refusal } from './Refusal';
import type { Camera } from './site/records';

/** In pixels: a longer side would keep everyone else waiting for their pictures. */
const LONGEST_SIDE = 4096;

/**
 * A transcoded picture has exactly the size asked for; a side that is left out follows the camera's shape. Only what is
 * unrolled from a fisheye picture keeps its own shape within that size.
 */
export function wantedSize(data: URLSearchParams, camera: Camera): PictureSize {
  const { width, height, quality = 8 } = camera;
  const format = data.get('format') ?? cameraFormats.transcodedJpeg;
  if (format === cameraFormats.jpeg) return { width, height, quality };
  if (format !== cameraFormats.transcodedJpeg) throw new Refusal(`There is no ${format} to be had here`, 400);
  const [w = 0, h = 0, q = 0] = ['w', 'h', 'q'].map((name) => Number(data.get(name)));
  const scaled = scale(camera, w / width || h / height || 1);
  const size = { width: w || scaled.width, height: h || scaled.height };
  if (!Object.values(size).every(isSide)) throw new Refusal('No picture has this size', 400);
  const sight = camera.sightAt?.(Date.now());
  const isUnrolled = sight !== undefined && sight.kind !== 'part';
  return { ...(isUnrolled ? scaleInto(size, camera) : size), quality: q || quality };
}

/** A thumbnail keeps its shape: it fills the wanted size as far as it can, and never outgrows the camera's own. */
export function thumbnailSize(data: URLSearchParams, camera: Camera): PictureSize {
  const { quality = 8 } = camera;
  const [, w = 80, h = 80] = data.get('size')?.match(/(\d+)x(\d+)/) ?? [];
  return { ...scaleInto({ width: Number(w), height: Number(h) }, camera), quality };
}

const isSide = (pixels: number) => Number.isInteger(pixels) && pixels > 0 && pixels <= LONGEST_SIDE;

const scaleInto = (room: Size, camera: Camera): Size =>
  scale(camera, Math.min(1, room.width / camera.width, room.height / camera.height));

const scale = ({ width, height }: Camera, factor: number) => ({
  width: Math.max(1, Math.round(width * factor)),
  height: Math.max(1, Math.round(height * factor)),
});
