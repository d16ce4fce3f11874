import { setTimeout as sleep } from 'node:timers/promises';
import { DemoService } from '../../demo/DemoService';
import { waitFor } from '../../test/node/engines/waitFor';
import { type HeardSound, readSoundTap, takeSound } from '../../test/node/listen';
import { Finger } from '../live/Finger';
import { playAlone } from '../live/playAlone';
import { viewOf } from '../live/testRooms';
import { serverKeyOf, storeSite } from '../storeSite';
import type { Tab } from '../Tab';

export const TEST_ROOM = 20;

/** Those of the test room. */
export const microphones = { tone: 1, time: 2 } as const;

type Shown = { panels: number; microphone: keyof typeof microphones };

/** The live page in a browser of its own, with some cameras of the test room and the sound of a microphone. */
export class SoundTab {
  private constructor(
    readonly tab: Tab,
    readonly finger: Finger,
  ) {}

  static async withTestRoom<Result>(measure: (demo: DemoService) => Promise<Result>): Promise<Result> {
    const demo = await DemoService.start({ recorders: ['testRoom'] });
    try {
      return await measure(demo);
    } finally {
      await demo.stop();
    }
  }

  /** @param script runs before the page's own */
  static async use<Result>(
    application: string,
    demo: DemoService,
    { panels, microphone }: Shown,
    measure: (page: SoundTab) => Promise<Result>,
    script = '',
  ): Promise<Result> {
    const input = { serverKey: serverKeyOf(TEST_ROOM), item: microphones[microphone] };
    const stored = storeSite(demo.url, { ...viewOf(panels), audio: { input } });
    return playAlone(application, [await readSoundTap(), script, stored].join('\n'), async (tab) => {
      const finger = new Finger(tab);
      await finger.tap(await finger.find('Live', 'h1')); // no browser plays sound before
      await waitFor('sound', async () => (await takeSound(tab))?.samples.some((sample) => sample !== 0));
      return measure(new SoundTab(tab, finger));
    });
  }

  /** Hands over what is heard from now on, in pieces of about a second. */
  async listen(milliseconds: number, onSound: (heard: HeardSound) => void): Promise<void> {
    await takeSound(this.tab);
    const end = performance.now() + milliseconds;
    while (performance.now() < end) {
      await sleep(Math.min(1000, end - performance.now()));
      const heard = await takeSound(this.tab);
      if (!heard) throw new Error('Nothing reaches the sound output.');
      onSound(heard);
    }
  }
}
