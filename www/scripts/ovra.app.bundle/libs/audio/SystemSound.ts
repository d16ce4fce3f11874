import { once } from 'es-toolkit';
import { getPhoneShell, type PhoneShell } from '../../host/phoneShell';
import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { Logger } from '../Logger';
import { UxConstants } from '../UxConstants';
import { audioOutput } from './audioOutput';
import { tellLockedSound } from './lockedSounds';

const logger = Logger.getLogger('SystemSound');

/** The sounds that announce events: their files, which `npm run sounds` makes, and the web service's names for them. */
export const SystemSounds = {
  chime: 'Chime.wav',
  cuckoo: 'Cuckoo.wav',
  pling: 'Pling.wav',
  tone: 'Tone.wav',
} as const;

const paths: ReadonlyMap<string, string> = new Map(
  Object.entries(SystemSounds).map(([file, name]) => [name, `sounds/${file}.mp3`]),
);

/** Where Android's player finds the web content. */
const ANDROID_ROOT = '/android_asset/www/';

/** Milliseconds for which a sound waits while the user talks. After that, an alarm matters more than who else hears it. */
const TALKING_PATIENCE = 5000;

/** Who hears that those were played that wait for that, by their paths: one playing may stand for several alarms. */
const heldBack = new Map<string, (() => void)[]>();

/**
 * @param sound one of `SystemSounds`; a web service may name others, which are silent
 * @param onHeard is called once it has been played, which a browser or a phone may refuse
 */
export function playSystemSound(sound: string, onHeard = () => {}): void {
  const path = paths.get(sound);
  if (!path) {
    logger.warn(`Unknown sound playback requested: ${sound}`);
    return;
  }
  const listeners = heldBack.get(path) ?? [];
  listeners.push(onHeard);
  if (heldBack.has(path)) return;
  heldBack.set(path, listeners);
  const tellAll = () => {
    for (const listener of listeners) listener();
  };
  const play = once(() => {
    heldBack.delete(path);
    const createPlayer = getPhoneShell()?.createFilePlayer;
    if (createPlayer) playOnPhone(createPlayer, path, tellAll);
    else void playInBrowser(path, tellAll);
  });
  audioOutput.whenNobodyTalks(play);
  if (heldBack.has(path)) setTimeout(play, TALKING_PATIENCE);
}

function playOnPhone(
  createPlayer: NonNullable<PhoneShell['createFilePlayer']>,
  path: string,
  onHeard: () => void,
): void {
  const isAndroid = DeviceUtils.getDeviceType() === DeviceTypes.android;
  let isOver = false;
  const player = createPlayer(isAndroid ? ANDROID_ROOT + path : path, (outcome) => {
    if (isOver) return;
    isOver = true;
    player.release();
    if (outcome !== 'failed') onHeard();
  });
  player.play();
}

/** Samples a second of the files. */
const SAMPLE_RATE = 44_100;

/** Those that were played before, by their paths. */
const sounds = new Map<string, AudioBuffer>();

/** The newest one of each path, with what gives it up. */
const newest = new Map<string, () => void>();

/**
 * Milliseconds for which a sound waits until it has been heard. The question for the permission begins a moment after it, and whoever
 * answers at the very end hears it as well, also with another output. Nobody hears it much later.
 */
const PATIENCE = UxConstants.timeout.slowest + 6000;

/** Through the common output, since an iPhone wants a tap for each other player. */
async function playInBrowser(path: string, onHeard: () => void): Promise<void> {
  audioOutput.unlock(); // before it has loaded, since it may be the user who wants to hear it
  if (audioOutput.getState() === 'locked') tellLockedSound();
  const buffer = sounds.get(path) ?? (await load(path));
  if (!buffer) return;
  sounds.set(path, buffer);
  // All that waits begins at the same instant, and the same sound many times over would be a blast.
  if (audioOutput.getState() !== 'running') newest.get(path)?.();
  const letGo = audioOutput.hold((context) => {
    const source = context.createBufferSource();
    source.buffer = buffer;
    source.connect(context.destination);
    source.onended = () => {
      letGo();
      onHeard();
    };
    source.start();
    return () => {
      source.onended = null; // it would end unheard
      source.disconnect();
    };
  });
  newest.set(path, letGo);
  setTimeout(letGo, PATIENCE);
}

async function load(path: string): Promise<AudioBuffer | undefined> {
  try {
    const file = await (await fetch(path)).arrayBuffer();
    return await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(file);
  } catch (error) {
    logger.error('Unable to play system sound', error);
    return undefined;
  }
}
