/** Makes the H.264 clips of the demo web service from its own pictures. Needs ffmpeg; the clips are committed. */
import { execFileSync } from 'node:child_process';
import { pathOfClip } from '../demo/clips/clipFiles';
import {
  CLIP_DURATION,
  CLIP_FRAME_RATE,
  CLIP_FRAMES,
  type ClipName,
  clips,
  KEY_FRAME_DISTANCE,
} from '../demo/clips/clips';
import { timeOfFrame } from '../demo/frameTimes';
import { motionBetween } from '../demo/pictures/motion';
import { Painter } from '../demo/pictures/paint/Painter';

/** A summer's day, for its light. */
const NOON = new Date(2025, 5, 4, 12).getTime();
const HOUR = 3_600_000;

/** Where a clip begins that shows the middle of something that happens. */
function startOf(scene: ClipName): number {
  const motion = motionBetween(scene, NOON, NOON + HOUR).find(
    ({ start, end }) => end - start > CLIP_DURATION,
  );
  if (!motion) throw new Error(`Nothing moves for long enough in the scene "${scene}".`);
  return (motion.start + motion.end - CLIP_DURATION) / 2;
}

/** Without a name they have no caption, whose clock would be wrong whenever the clip is played. */
function drawFrames(scene: ClipName): Buffer[] {
  const { width, height } = clips[scene];
  const painter = new Painter();
  const start = startOf(scene);
  return Array.from({ length: CLIP_FRAMES }, (_, number) => {
    const time = start + timeOfFrame(number, CLIP_FRAME_RATE);
    return painter.draw({ scene, width, height, quality: 100, time, number });
  });
}

function makeClip(name: ClipName): void {
  const switches = [
    `-y -loglevel error -f image2pipe -c:v mjpeg -framerate ${CLIP_FRAME_RATE} -i -`,
    // JPEG has other colours than video, and players guess differently unless they are told.
    '-vf scale=out_range=tv:out_color_matrix=bt709,format=yuv420p',
    '-color_range tv -colorspace bt709 -color_primaries bt709 -color_trc bt709',
    `-c:v libx264 -profile:v ${clips[name].profile} -preset slow -crf 22`,
    // As a camera sends it: frames in their order, and key frames at which a player can join.
    `-x264-params bframes=0:keyint=${KEY_FRAME_DISTANCE}:scenecut=0:repeat-headers=1`,
    // The only SEI of a stream is the one with the frame's time.
    '-bsf:v filter_units=remove_types=6',
    '-movflags +faststart -fflags +bitexact',
  ];
  const input = Buffer.concat(drawFrames(name));
  execFileSync('ffmpeg', [...switches.join(' ').split(' '), pathOfClip(name)], { input });
}

for (const name of Object.keys(clips) as ClipName[]) makeClip(name);
