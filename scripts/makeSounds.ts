/** Makes the sounds with which the application announces events. Needs ffmpeg; the sounds are committed. */
import { execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { requireDebianPackages } from './debianPackages.mjs';
import { measureLoudness } from './sounds/measureLoudness';
import { playSound, RATE, systemSounds } from './sounds/systemSounds';

const FOLDER = 'www/sounds';

/** The highest sample of all sounds. MP3 may go a little beyond it. */
const PEAK = 0.8;

const peakOf = (samples: Float32Array) =>
  samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);

/** All are made equally loud, and as loud as the one with the highest peaks allows. */
function level(sounds: readonly Float32Array[]): Float32Array[] {
  const even = sounds.map((samples) => {
    const gain = 10 ** (-measureLoudness(samples, RATE) / 20);
    return samples.map((sample) => sample * gain);
  });
  const gain = PEAK / Math.max(...even.map(peakOf));
  return even.map((samples) => samples.map((sample) => sample * gain));
}

requireDebianPackages(['ffmpeg']);
mkdirSync(FOLDER, { recursive: true });
const names = Object.keys(systemSounds);
for (const [index, samples] of level(Object.values(systemSounds).map(playSound)).entries()) {
  const switches = `-y -loglevel error -f f32le -ar ${RATE} -ac 1 -i - -c:a libmp3lame -b:a 64k -map_metadata -1 -fflags +bitexact`;
  const file = `${FOLDER}/${names[index]}.mp3`;
  execFileSync('ffmpeg', [...switches.split(' '), file], { input: Buffer.from(samples.buffer) });
}
