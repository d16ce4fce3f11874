import { LIVE_EDGE, LONGEST_FRAME, LONGEST_TURN } from '../../tuning';
import type { Task } from '../Engine';
import { openVideo, seekTo, startPlaying, type VideoTask, watchFrames } from '../video/videoElement';
import { Arrears } from './Arrears';
import { Intake } from './Intake';
import { LiveEdge } from './LiveEdge';
import { MediaBuffer } from './MediaBuffer';
import { Remuxer } from './Remuxer';
import type { Run } from './Sorter';
import { type Entry, Timeline } from './Timeline';
import type { ReceivedFrame } from './Unpacker';

/** What the decoding needs of a task, so that others than engines can have it. */
export type H264Task = VideoTask & Pick<Task, 'show'> & { readonly source: Pick<Task['source'], 'fps'> };

/** Takes the next frame of a stream, with the time at which it was taken. */
export type FrameReceiver = (frame: ReceivedFrame, time: number) => void;

/**
 * Decodes live H.264 with a video element: on a phone, with its hardware. Each frame that comes in is unpacked, sorted,
 * given its place on the timeline for as long as the live edge advises, remuxed and appended.
 * @param onRefused the browser doesn't let the element play; unless told otherwise, the task fails
 */
export function decodeH264(task: H264Task, onRefused?: (error: DOMException) => void): FrameReceiver {
  const { signal } = task;
  const video = openVideo(task, signal);
  const intake = new Intake(task.source);
  const { rate } = intake;
  const arrears = new Arrears(video, signal);
  const edge = new LiveEdge();
  const timeline = new Timeline();
  const remuxer = new Remuxer();
  const buffer = new MediaBuffer(video, task);
  let shown: Entry | undefined;
  let isJumpDue = false;

  const advise = ({ frames, depth }: Run, played: number) => {
    const { turn } = rate;
    if (!shown) return Math.round(turn); // how long the element takes to start says nothing about the network
    const rest = timeline.getRestFrom(played);
    // The rest of a run waits in the element even while all is well, so those frames are none to spare.
    const playable = rest.backlog - depth - (frames.length - 1);
    const standing = { ...rest, arrears: arrears.measure(playable) };
    return edge.advise(standing, { frames: frames.length, interval: turn, depth }, performance.now());
  };

  /** One is enough, since each holds up the frames behind it. */
  const jumpTo = (position: number) => {
    if (isJumpDue) return;
    isJumpDue = true;
    buffer.afterwards(() => {
      isJumpDue = false;
      if (!video.seeking) seekTo(position, video, task);
    });
  };

  const append = (run: Run) => {
    const played = video.currentTime * 1000;
    timeline.catchUpWith(played);
    const start = timeline.end;
    const advice = advise(run, played);
    // An element that has run dry gets its margin back first. Else Chromium runs dry with every frame from then on,
    // shows each ahead of its clock, and later freezes until that has caught up.
    if (video.readyState === video.HAVE_CURRENT_DATA) buffer.holdBack(LIVE_EDGE.margin);
    const samples = timeline.add(run, advice === 'jump' ? Math.round(rate.turn) : advice);
    buffer.append(remuxer.remux(samples, run.depth));
    if (advice === 'jump') jumpTo(start);
    // WebKitGTK removes the whole length of a frame, also where others lie.
    const kept = run.frames[0]?.isKey ? timeline.forgetBefore(played - LONGEST_FRAME) : undefined;
    if (kept !== undefined) buffer.removeBefore(kept);
  };

  watchFrames(video, signal, (position) => {
    const frame = timeline.frameAt(position || video.currentTime * 1000); // older iPhones tell 0 for each of a media source
    if (!frame || frame === shown || video.seeking) return;
    shown = frame;
    if (!intake.isTooLate(frame.time)) task.show(video, frame.time);
  });
  const noteDryRun = () => {
    const isSlow = rate.interval > LONGEST_TURN; // it does so after each frame then, whatever the network does
    if (!video.seeking && !isSlow) edge.noteDryRun(video.currentTime * 1000);
  };
  video.addEventListener('waiting', noteDryRun, { signal });
  video.addEventListener('error', () => task.fail(), { signal });
  task.screen.showEarly(video);
  startPlaying(video, task, onRefused);

  return (received, time) => {
    for (const run of intake.take(received, time)) append(run);
    if (video.paused) startPlaying(video, task, onRefused); // a phone pauses it for a call, or when it is scrolled away
  };
}
