import { releaseInPassing } from '../../timing/inPassing';
import type { Task } from '../Engine';

/** What a video element needs of a task. */
export type VideoTask = Pick<Task, 'signal' | 'fail'> & {
  readonly screen: Pick<Task['screen'], 'add' | 'showEarly' | 'keepPictureOf' | 'isGone'>;
};

/** A video element on the screen of a task. When the signal aborts, it leaves its picture there and lets go of all else. */
export function openVideo(task: VideoTask, signal: AbortSignal): HTMLVideoElement {
  const video = document.createElement('video');
  // Phones play without a tap only what is muted and inline; their media source also wants no remote playback.
  Object.assign(video, { muted: true, playsInline: true, disableRemotePlayback: true, preload: 'auto' });
  video.disablePictureInPicture = true; // else Firefox lays a button over it
  task.screen.add(video);
  const release = () => {
    task.screen.keepPictureOf(video);
    video.removeAttribute('src');
    video.load();
    video.remove();
  };
  signal.addEventListener('abort', () => {
    if (!task.screen.isGone) return release(); // the next stream is about to use the screen
    video.pause();
    releaseInPassing(release);
  });
  return video;
}

/** A phone that saves power may refuse to play. Unless told otherwise, another candidate then gets its turn. */
export function startPlaying(
  video: HTMLVideoElement,
  task: VideoTask,
  onRefused = (error: DOMException) => task.fail(error),
): void {
  video.play().catch((error: DOMException) => {
    if (error.name === 'NotAllowedError') onRefused(error);
    else if (error.name !== 'AbortError') task.fail(error);
  });
}

/** Goes to a position, in milliseconds. Not every browser can draw an element while it seeks, so its picture is kept. */
export function seekTo(position: number, video: HTMLVideoElement, task: VideoTask): void {
  task.screen.keepPictureOf(video);
  video.currentTime = position / 1000;
}

/** Tells the position, in milliseconds, of every frame that a video element presents. */
export function watchFrames(
  video: HTMLVideoElement,
  signal: AbortSignal,
  onFrame: (position: number) => void,
): void {
  if (typeof video.requestVideoFrameCallback !== 'function') {
    watchPosition(video, signal, onFrame);
    return;
  }
  const present: VideoFrameRequestCallback = (_now, { mediaTime }) => {
    handle = video.requestVideoFrameCallback(present);
    onFrame(Math.round(mediaTime * 1000));
  };
  let handle = video.requestVideoFrameCallback(present);
  signal.addEventListener('abort', () => video.cancelVideoFrameCallback(handle));
}

/** For browsers that don't tell of frames: one counts as presented whenever the position has moved. */
function watchPosition(
  video: HTMLVideoElement,
  signal: AbortSignal,
  onFrame: (position: number) => void,
): void {
  let last: number | undefined;
  const look = () => {
    handle = requestAnimationFrame(look);
    if (video.readyState < video.HAVE_CURRENT_DATA || video.currentTime === last) return;
    last = video.currentTime;
    onFrame(Math.round(last * 1000));
  };
  let handle = requestAnimationFrame(look);
  signal.addEventListener('abort', () => cancelAnimationFrame(handle));
}
