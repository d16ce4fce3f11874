import { cameraFormats } from '../../api-v2/head/mediaTypes';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { may } from '../state/rights';

/** Milliseconds that a camera has for one frame. */
const PATIENCE = 5000;

/** Milliseconds until a system is asked anew: somebody may have set its clock. */
const MEMORY = 60_000;

/** By how many milliseconds the clock of each system is ahead of the browser's, and when it was asked. */
const clocks = new WeakMap<Server, { lead: number; askedAt: number }>();

/**
 * The present time by the clock of a system, as far as that is known. It may be minutes off, and whatever the system has recorded
 * lies by it.
 */
export const getSystemTime = (server: Server | undefined): Date =>
  new Date(Date.now() + ((server && clocks.get(server)?.lead) ?? 0));

/**
 * Has a camera tell the time of its system. A frame of its stream does, unlike the single pictures that panels show.
 * @param onTold called if the time becomes known by that
 */
export function askForTime(camera: Camera, onTold?: () => void): void {
  const { server, formats } = camera;
  const { transcodedJpeg, h264 } = cameraFormats;
  const format = [transcodedJpeg, h264].find((each) => formats.includes(each));
  const { lead = 0, askedAt = Number.NEGATIVE_INFINITY } = clocks.get(server) ?? {};
  if (!format || !may('watch', camera) || performance.now() - askedAt < MEMORY) return;
  clocks.set(server, { lead, askedAt: performance.now() });
  const stream = camera.getVideoStream(format, undefined, 160, 90, 1);
  const stop = () => stream.stop();
  stream.start(({ time }) => {
    stop();
    const told = time.getTime() - Date.now();
    if (!told) return;
    clocks.set(server, { lead: told, askedAt: performance.now() });
    onTold?.();
  }, stop);
  setTimeout(stop, PATIENCE);
}
