import { cameraFormats, ptzTypes } from '../head/mediaTypes';
import type { Fields } from '../request/mediaAddress';
import type { Camera } from '../video';

/** What a picture is asked for in: pixels, and a quality from 1 to 10. */
export type PictureSize = { width?: number; height?: number; quality?: number };

const { jpeg, transcodedJpeg } = cameraFormats;

/** Such cameras come from older web services, which have another path for frames. */
export const isTranscodedOnly = ({ formats }: Camera): boolean =>
  formats.length === 1 && formats[0] === transcodedJpeg;

/** Whether the camera's own frame is taken as it is, which spares the web service the work. */
export function isForwarded(camera: Camera, { width = 0, height = 0, quality = 0 }: PictureSize): boolean {
  const { jpegForwarding } = camera.server.service;
  return jpegForwarding.enabled && jpegForwarding.shouldForward(camera, width, height, quality);
}

/** Only a transcoded picture can be had in a size of one's choice. A side of 0 leaves it to the web service. */
export const sizeFields = (format: string, { width, height, quality }: PictureSize): Fields =>
  format === transcodedJpeg ? { w: width || undefined, h: height || undefined, q: quality } : {};

/** Asks for the kind of JPEG that serves a size best. */
export function jpegFields(camera: Camera, size: PictureSize): Fields {
  const format = isNative(camera, size) ? jpeg : transcodedJpeg;
  return { ...sizeFields(format, size), format };
}

/** Whether a frame for this size is the camera's own, of which there is no better one. That would undo a digital-PTZ view. */
export function isNative(camera: Camera, size: PictureSize): boolean {
  const isWhole = camera.ptzType !== ptzTypes.digital;
  return (isWhole && isForwarded(camera, size)) || !camera.formats.includes(transcodedJpeg);
}
