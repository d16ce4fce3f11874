import { decodeH264, type FrameReceiver, type H264Task } from '@brinmoor/renderer/h264';

/** Decodes with a video element behind the canvas, which browsers also have on pages over plain HTTP. */
export function decodeWithVideo({
  canvas,
  ...task
}: Omit<H264Task, 'screen'> & { canvas: HTMLCanvasElement }): FrameReceiver {
  const add = (video: HTMLVideoElement) => {
    video.className = 'decoder';
    canvas.before(video);
  };
  return decodeH264({ ...task, screen: { add, showEarly() {}, keepPictureOf() {}, isGone: true } });
}
