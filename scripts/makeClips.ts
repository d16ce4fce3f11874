/**
 * Makes the H.264 clips of the demo web service from its own pictures: all of them, or those that are named. Needs ffmpeg;
 * the clips are committed.
 */
import { execFileSync } from 'node:child_process';
import { pathOfClip } from '../demo/clips/clipFiles';
import { CLIP_FRAMES, type Clip, type ClipName, clips, KEY_FRAME_DISTANCE } from '../demo/clips/clips';
import { pictureOfClip } from '../demo/clips/pictureOfClip';
import { Painter } from '../demo/pictures/paint/Painter';
import { requireDebianPackages } from './debianPackages.mjs';

const CODINGS = {
  inOrder: 'bframes=0',
  bFrames: 'bframes=3:b-adapt=0:b-pyramid=normal',
  intraRefresh: 'bframes=0:ref=1:intra-refresh=1',
};

function drawFrames(clip: Clip): Buffer[] {
  const painter = new Painter();
  return Array.from({ length: CLIP_FRAMES }, (_, index) => painter.draw(pictureOfClip(clip, index, 100)));
}

function makeClip(name: ClipName): void {
  const { frameRate, profile, coding = 'inOrder', rateFactor = 22 } = clips[name];
  const switches = [
    `-y -loglevel error -f image2pipe -c:v mjpeg -framerate ${frameRate} -i -`,
    // JPEG has other colours than video, and players guess differently unless they are told.
    '-vf scale=out_range=tv:out_color_matrix=bt709,format=yuv420p',
    '-color_range tv -colorspace bt709 -color_primaries bt709 -color_trc bt709',
    `-c:v libx264 -profile:v ${profile} -preset slow -crf ${rateFactor}`,
    // As a camera sends it: with key frames at which a player can join.
    `-x264-params ${CODINGS[coding]}:keyint=${KEY_FRAME_DISTANCE}:scenecut=0:repeat-headers=1`,
    // The only SEI of a stream is the one with the frame's time, unless there are recovery points to announce.
    ...(coding === 'intraRefresh' ? [] : ['-bsf:v filter_units=remove_types=6']),
    '-movflags +faststart -fflags +bitexact',
  ];
  const input = Buffer.concat(drawFrames(clips[name]));
  execFileSync('ffmpeg', [...switches.join(' ').split(' '), pathOfClip(name)], { input });
}

requireDebianPackages(['ffmpeg']);
const wanted = process.argv.slice(2);
for (const name of Object.keys(clips) as ClipName[]) {
  if (wanted.length === 0 || wanted.includes(name)) makeClip(name);
}
