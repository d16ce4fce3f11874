/*
 * Presses the "Talk" button of a speaker many times, ending the presses by touch, by focus or by
 * events of the document, and checks that no microphone track stays open. Then it holds the button
 * for a few longer speeches and compares the bytes that reach the demo service with the time
 * spoken. A probe that is loaded before the page's scripts counts requests and open tracks, and
 * delays the permission on demand.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { range, sumBy } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { begin } from '../begin';
import type { Figure } from '../Figure';
import { readProbe } from '../start/Installation';
import { SoundTab } from './SoundTab';

const PRESSES = 200;

/** So many further ones are listened to. */
const SPEECHES = 5;

// All of these are milliseconds.
const SPEECH = 3000;
/**
 * Has to stay shorter than the delay of a late permission, which must arrive after the press has
 * ended.
 */
const PRESS = 150;

/** How long the permission takes for every other press, which is over by then. */
const LATE = 300;

/** Until everything that was said has arrived. */
const ARRIVAL = 1000;

const SPEAKER = { name: 'Telephone Speaker', frequency: 8000 };

/**
 * Returns source code for the page, which sends the events in the given order.
 */
const announce = (...events: string[]) =>
  events.map((event) => `document.dispatchEvent(new Event('${event}'));`).join('');

/** What ends a press; the finger is lifted in any case. `after` leads back to where one can talk. */
const ENDS: readonly { touch?: 'touchEnd' | 'touchCancel'; script?: string; after?: string }[] = [
  { touch: 'touchEnd' },
  { touch: 'touchCancel' },
  { script: "document.querySelector('header button').focus()" },
  { script: announce('visibilitychange') },
  { script: announce('pause'), after: announce('resume') },
  { script: announce('backbutton') },
];

/** Somebody talks to a speaker, in every way in which that can end. */
export async function measureMicrophone(application: string): Promise<Figure[]> {
  const probe = await readProbe('sound/microphone');
  return SoundTab.withTestRoom((demo) =>
    SoundTab.use(application, demo, { panels: 1, microphone: 'time' }, (page) => talk(page, demo), probe),
  );
}

async function talk({ finger, tab }: SoundTab, demo: DemoService): Promise<Figure[]> {
  // Some ends may lead away from the speaker, so its row is tapped again unless its name is
  // already the heading. The button is searched for anew each time.
  const findTalk = async () => {
    if (!(await tab.evaluate<boolean>(`document.querySelector('h1')?.textContent === '${SPEAKER.name}'`)))
      await finger.tap(await finger.find(SPEAKER.name, 'li *'));
    return finger.find('Talk', 'li *');
  };
  // The protocol wants an empty list of points when a touch ends or is cancelled.
  const touch = async (type: 'touchStart' | 'touchEnd' | 'touchCancel') =>
    tab.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchStart' ? [await findTalk()] : [],
    });
  // Waits for a frame first, which gives the page time to react to the end of the press.
  const countOpen = () =>
    tab.evaluate<number>('new Promise(requestAnimationFrame).then(() => microphone.countOpen())');

  await finger.tapButton('Menu');
  await finger.tapButton('Audio Devices');
  // Opens the speaker without pressing, so that the count below also shows a request made merely
  // by looking at it.
  await findTalk();
  begin();
  const askedBefore = await tab.evaluate<number>('microphone.asked');
  let open = 0;
  for (const press of range(PRESSES)) {
    const end = ENDS[press % ENDS.length];
    // Two late, then two prompt. With six ends, each meets both kinds within twelve presses: the
    // first end comes late at press 0 and promptly at press 6. Plain alternation would tie each
    // end to one kind.
    const isLate = press % 4 < 2;
    await tab.evaluate(`microphone.delay = ${isLate ? LATE : 0}`);
    await touch('touchStart');
    await sleep(PRESS);
    if (end?.script) await tab.evaluate(end.script);
    else await touch(end?.touch ?? 'touchEnd');
    // Counted while the finger is still down if a script ended the press, so the script alone must
    // have closed the track.
    open += await countOpen();
    if (end?.script) await touch('touchEnd');
    if (isLate) {
      // The press has already used up part of the delay, so the permission has come by the end of
      // this pause. A track opened by it then would be counted here.
      await sleep(LATE);
      open += await countOpen();
    }
    if (end?.after) await tab.evaluate(end.after);
  }
  const asked = await tab.evaluate<number>('microphone.asked');

  const arrived: number[] = [];
  for (const _ of range(SPEECHES)) {
    const start = Date.now();
    await touch('touchStart');
    await sleep(SPEECH);
    await touch('touchEnd');
    // Speaking starts with the permission and not with the touch, so time spent on asking doesn't
    // look like lost sound. The last press above was a prompt one and left the delay at 0.
    const spoken = Date.now() - (await tab.evaluate<number>('microphone.grantedAt'));
    // Without this pause, pieces still on their way would be missing from the sum.
    await sleep(ARRIVAL);
    const pieces = demo.talkBack().filter(({ time }) => time > start);
    // Two bytes a sample at 8,000 Hz are 16,000 bytes a second. After 3,000 ms of speech 48,000
    // bytes make exactly 100 %.
    arrived.push(
      (100 * 1000 * sumBy(pieces, ({ bytes }) => bytes.length)) / (2 * SPEAKER.frequency * spoken),
    );
  }
  // The least and the most are separate figures, as a mean could hide one speech that lost sound
  // behind another that sent some twice.
  return [
    { name: 'requests for the microphone before the first press', value: askedBefore, limit: 0, unit: '' },
    {
      name: `difference between the requests and ${PRESSES} presses`,
      value: Math.abs(asked - askedBefore - PRESSES),
      limit: 0,
      unit: '',
    },
    { name: 'tracks open a frame after a press or a late permission', value: open, limit: 0, unit: '' },
    {
      name: 'the least that arrives of three seconds',
      value: Math.min(...arrived),
      limit: 97,
      isLeast: true,
      unit: '%',
    },
    { name: 'the most that arrives of three seconds', value: Math.max(...arrived), limit: 101, unit: '%' },
  ];
}
