import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { measureLiveSound } from './liveSoundFigures';
import { measureMicrophone } from './microphoneFigures';
import { measureRecordedSound } from './recordedSoundFigures';

/** Measures what the application lets one hear, and say, as it is shipped. It takes a quarter of an hour. */
export async function measureSoundFigures(tell: Tell): Promise<void> {
  const { url, close } = await serveApplication();
  try {
    await tell(measureMicrophone(url));
    await tell(measureRecordedSound(url));
    await tell(measureLiveSound(url));
  } finally {
    await close();
  }
}
