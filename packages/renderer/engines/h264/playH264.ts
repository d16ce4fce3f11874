import { frameIntervalOf } from '../../timing/sourceTimes';
import type { Task } from '../Engine';
import { receiveFrames } from '../receiveFrames';
import { openVideo, seekTo, startPlaying, watchFrames } from '../video/videoElement';
import { LiveEdge } from './LiveEdge';
import { MediaBuffer } from './MediaBuffer';
import { Remuxer } from './Remuxer';
import { Timeline } from './Timeline';

/** Live H.264 from a WebSocket, decoded by a video element: on a phone, by its hardware. */
export function playH264(task: Task): void {
  const { source, signal } = task;
  const timeline = new Timeline(frameIntervalOf(source));
  const remuxer = new Remuxer(timeline);
  const edge = new LiveEdge();
  const video = openVideo(task, signal);
  const buffer = new MediaBuffer(video, task);

  const keepFresh = (position: number) => {
    if (video.paused) startPlaying(video, task); // a phone pauses it for a call, or when it is scrolled away
    if (video.seeking || video.readyState < video.HAVE_METADATA) return;
    const advice = edge.advise(position - video.currentTime * 1000, performance.now());
    if (advice === 'jump') seekTo(position, video, task);
    else if (advice !== video.playbackRate) video.playbackRate = advice;
  };

  receiveFrames(task, (frame, time) => {
    const remuxed = remuxer.remux(frame, time);
    if (!remuxed) return;
    buffer.append(remuxed);
    buffer.afterwards(() => keepFresh(remuxed.position));
    const kept = remuxed.isKey ? timeline.forgetBefore(video.currentTime * 1000) : undefined;
    if (kept !== undefined) buffer.removeBefore(kept);
  });

  let shownTime: number | undefined;
  watchFrames(video, signal, (position) => {
    const time = timeline.timeAt(position);
    if (time === undefined || time === shownTime) return;
    shownTime = time;
    task.show(video, time);
  });
  video.addEventListener('error', () => task.fail(), { signal });
  startPlaying(video, task);
}
