import type { Figure } from '../Figure';
import { serveApplication } from '../start/serveApplication';
import { measureLiveSound } from './liveSoundFigures';

/** Measures what reaches the sound output of the application as it is shipped. It takes a quarter of an hour. */
export async function measureSoundFigures(): Promise<Figure[]> {
  const { url, close } = await serveApplication();
  try {
    return [...(await measureLiveSound(url))];
  } finally {
    await close();
  }
}
