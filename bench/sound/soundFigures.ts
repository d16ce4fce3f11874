import type { Figure } from '../Figure';
import { serveApplication } from '../start/serveApplication';
import { measureLiveSound } from './liveSoundFigures';
import { measureMicrophone } from './microphoneFigures';
import { measureRecordedSound } from './recordedSoundFigures';

/** Measures what the application lets one hear, and say, as it is shipped. It takes a quarter of an hour. */
export async function measureSoundFigures(): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  try {
    return [
      ...(await measureMicrophone(url)),
      ...(await measureRecordedSound(url)),
      ...(await measureLiveSound(url)),
    ];
  } finally {
    await close();
  }
}
