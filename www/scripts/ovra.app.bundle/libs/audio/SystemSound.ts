import { getPhoneShell, type PhoneShell } from '../../host/phoneShell';
import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { Logger } from '../Logger';
import { UxConstants } from '../UxConstants';
import { audioOutput } from './audioOutput';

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

/** @param sound one of `SystemSounds`; a web service may name others, which are silent */
export function playSystemSound(sound: string): void {
  const path = paths.get(sound);
  const createPlayer = getPhoneShell()?.createFilePlayer;
  if (!path) logger.warn(`Unknown sound playback requested: ${sound}`);
  else if (createPlayer) playOnPhone(createPlayer, path);
  else void playInBrowser(path);
}

function playOnPhone(createPlayer: NonNullable<PhoneShell['createFilePlayer']>, path: string): void {
  const isAndroid = DeviceUtils.getDeviceType() === DeviceTypes.android;
  let isOver = false;
  const player = createPlayer(isAndroid ? ANDROID_ROOT + path : path, () => {
    if (!isOver) player.release();
    isOver = true;
  });
  player.play();
}

/** Those that were played before, by their paths. */
const sounds = new Map<string, AudioBuffer>();

/** Through the common output, since an iPhone wants a tap for each other player. */
async function playInBrowser(path: string): Promise<void> {
  const letGo = audioOutput.hold();
  const { context } = audioOutput;
  const source = context.createBufferSource();
  source.onended = letGo;
  try {
    const load = async () => context.decodeAudioData(await (await fetch(path)).arrayBuffer());
    source.buffer = sounds.get(path) ?? (await load());
    sounds.set(path, source.buffer);
    source.connect(context.destination);
    source.start();
  } catch (error) {
    logger.error('Unable to play system sound', error);
    letGo();
  }
  // Whoever is asked for the permission to play it hears it after the answer, and nobody hears it much later.
  setTimeout(() => {
    if (audioOutput.getState() === 'running') return;
    source.disconnect();
    letGo();
  }, UxConstants.timeout.slowest);
}
