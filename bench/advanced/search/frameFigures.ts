import { range } from 'es-toolkit';
import { frameNumberAt } from '../../../demo/frameNumbers';
import { type Dice, diceFor, pick } from '../../../demo/pictures/dice';
import { bundleScript } from '../../../test/node/bundleScript';
import { waitFor } from '../../../test/node/engines/waitFor';
import { FLAG_FREE_RUN } from '../../../www/scripts/api-v2/head/metadataFlags';
import type { Figure } from '../../Figure';
import { ClientSite } from '../ClientSite';
import { PICTURES, type Searched, SearchPage } from './SearchPage';

/** `RESTS=10` is a short run. With the `SEED` that an earlier run has printed, it does the same. */
const RESTS = Number(process.env.RESTS ?? 100);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

const ROOM = 20;
const PANELS = 16;
const FRAME_RATE = 15;
const MINUTE = 60_000;
const SEARCHED = 60 * MINUTE;

/** Milliseconds by which the web service delays each picture. */
const DELAY = 50;

/** Hours from UTC of the recorder, in whose time half of it happens. The browser is in UTC. */
const OFFSET = 5.5;

/** Milliseconds after which pictures that aren't there never come. */
const ARRIVAL_TIME = 10_000;

/** Milliseconds in which nothing changes any more. */
const RESTING_TIME = 300;

/** The last of each camera's twenty minutes are a gap, at other times for each of them. */
const CYCLE = 20 * MINUTE;
const GAP = 4 * MINUTE;
const isInGap = (camera: number, time: number) => (time + camera * MINUTE) % CYCLE >= CYCLE - GAP;

type UnderWay = { forCamera: number; forAll: number; count: number };
type Panel = { text: string; camera?: number; number?: number };

/** What the panels ask for while the pointer is dragged, and whether they show the time at which the search rests. */
export const measureFrames = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['testRoom'] }, async (site) => {
    console.log(`${RESTS} rests of a search with SEED=${SEED}`);
    const { demo } = site;
    const start = Math.floor((Date.now() - 3 * SEARCHED) / CYCLE) * CYCLE;
    const searched = { start, end: start + SEARCHED };
    for (const camera of range(1, PANELS + 1)) demo.setRecordings(ROOM, { camera }, record(camera, searched));
    for (const requests of PICTURES) demo.delay(requests, DELAY);
    demo.setOffset(ROOM, 60 * OFFSET);

    const probes = await Promise.all(
      ['drawnFrames', 'picturesUnderWay'].map((name) => bundleScript(`bench/pages/advanced/${name}.ts`)),
    );
    const search = await SearchPage.open(site, probes.join('\n'));
    await search.search(searched);
    const wrong: string[] = [];
    for (const [number, isServerTime] of range(RESTS).map((rest) => [rest, rest >= RESTS / 2] as const)) {
      if (number === Math.ceil(RESTS / 2)) await search.search({ ...searched, isServerTime });
      const act = await actByChance(search, diceFor(SEED, number));
      const fault = await findFault(search, { ...searched, isServerTime });
      if (fault) wrong.push(`${act} ${number}: ${fault}`);
    }
    const { forCamera, forAll, count } = await search.page.evaluate<UnderWay>('picturesUnderWay');
    const beside = `${count} requests`;
    return [
      { name: 'pictures asked for at once for one panel', value: forCamera, limit: 1, unit: '', beside },
      { name: `pictures asked for at once for all ${PANELS}`, value: forAll, limit: 4, unit: '', beside },
      {
        name: `rests in which each of ${PANELS} pictures is of the second that is shown, or says that there is none`,
        value: RESTS - wrong.length,
        limit: RESTS,
        isLeast: true,
        unit: `of ${RESTS}`,
        beside: wrong.slice(0, 2).join('; '),
      },
    ];
  });

/** What a camera has recorded in a span and some time around it. */
function record(camera: number, { start, end }: Searched) {
  const first = Math.floor(start / CYCLE) * CYCLE - camera * MINUTE - CYCLE;
  return range(first, end + CYCLE, CYCLE).map((from) => ({
    start: from,
    end: from + CYCLE - GAP,
    flags: FLAG_FREE_RUN,
  }));
}

/** Drags the pointer, presses somewhere on the rows, steps, or plays for a while; all of it ends with a pause. */
async function actByChance(search: SearchPage, dice: Dice): Promise<string> {
  const { page } = search;
  const { left, top, width } = await search.findRows();
  const placeOf = (chance: number) => left + 5 + chance * (width - 10);
  const pause = () => page.locator('#CtrlBtn3').click();
  const acts = {
    drag: async () => {
      await page.mouse.move(placeOf(dice(1)), top + 9);
      await page.mouse.down();
      await page.mouse.move(placeOf(dice(2)), top + 9, { steps: 30 });
      await page.mouse.up();
      if (dice(3) < 0.5) await page.waitForTimeout(1000 * dice(4));
      await pause();
    },
    press: () => page.mouse.click(placeOf(dice(1)), top + 9),
    step: () => page.keyboard.press(pick(dice, 1, ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'])),
    play: async () => {
      await page.locator(dice(1) < 0.5 ? '#CtrlBtn4' : '#CtrlBtn5').click();
      await page.waitForTimeout(1500 * dice(2));
      await pause();
    },
  };
  const name = pick(dice, 0, ['drag', 'press', 'press', 'step', 'play'] as const);
  await acts[name]();
  return name;
}

/** Waits until all panels are right and stay so: right after a pause, they may still agree on the time before it. */
async function findFault({ page }: SearchPage, searched: Searched): Promise<string | undefined> {
  const look = async () => {
    const text = await page.getByRole('slider', { name: 'Time' }).getAttribute('aria-valuetext');
    const time = readTime(text ?? '', searched);
    const panels = await page.evaluate<Panel[]>('readPanels()');
    const faults = panels.flatMap((panel, index) => explain(panel, index + 1, time) ?? []);
    if (panels.length !== PANELS) return `there are ${panels.length} panels`;
    return faults.length > 0 ? `${faults.length} panels at ${text}, such as ${faults[0]}` : '';
  };
  const isRight = async () => (await look()) === '';
  const isAtRest = async () => {
    if (!(await isRight())) return false;
    await page.waitForTimeout(RESTING_TIME);
    return isRight();
  };
  const hasArrived = await waitFor('the frames', isAtRest, ARRIVAL_TIME).catch(() => false);
  return hasArrived ? undefined : `${await look()}`;
}

/** The beginning of the second in a span that a text such as "09:05:07 PM (GMT+5:30)" shows. */
function readTime(text: string, { start, end, isServerTime = false }: Searched): number {
  const [, hours = 0, minutes = 0, seconds = 0] = (text.match(/^(\d+):(\d+):(\d+)/) ?? []).map(Number);
  const shown = ((hours % 12) + (text.includes('PM') ? 12 : 0)) * 3600 + minutes * 60 + seconds;
  const offset = isServerTime ? OFFSET * 3600 : 0;
  const found = range(start / 1000, end / 1000 + 1).find((second) => (second + offset) % 86_400 === shown);
  return 1000 * (found ?? Number.NaN);
}

/** What is wrong with a panel, if anything. Where a gap begins or ends within the second, both are right. */
function explain({ text, camera, number }: Panel, wanted: number, time: number): string | undefined {
  const numbers = range(time, time + 1000, 20).map((moment) => frameNumberAt(moment, FRAME_RATE));
  const isRight = camera === wanted && number !== undefined && numbers.includes(number);
  const saysNothing = camera === undefined && text.includes('No Video');
  const mayBeGap = isInGap(wanted, time - 1000) || isInGap(wanted, time + 1000);
  const mustBeGap = isInGap(wanted, time) && isInGap(wanted, time - 1000) && isInGap(wanted, time + 1000);
  if ((isRight && !mustBeGap) || (saysNothing && mayBeGap)) return undefined;
  const off = number === undefined ? '' : `, ${number - (numbers[0] ?? 0)} frames off`;
  return `camera ${wanted} (${mustBeGap ? 'gap' : 'recorded'}) shows ${camera ?? `"${text.trim()}"`}${off}`;
}
