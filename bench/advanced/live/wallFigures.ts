import type { Page } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import { type Dice, diceFor, pick } from '../../../demo/pictures/dice';
import { connectSocket } from '../../../test/node/built/connectSocket';
import { bundleScript } from '../../../test/node/bundleScript';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Figure } from '../../Figure';
import { readProbe } from '../../start/Installation';
import { ClientSite, publish } from '../ClientSite';
import { type Act, Keeper } from '../Keeper';

/** `TIMES=100` is a short run. With the `SEED` that an earlier run has printed, it does the same. */
const TIMES = Number(process.env.TIMES ?? 1000);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

/** So many changes have drawn nearly everything once that a panel can say. */
const FIRST_ROUND = 250;

/** Of the two test rooms, whose cameras and maps have the same numbers. */
const RECORDERS = [20, 120] as const;

/** Those whose panels are large enough for a picture that tells whose it is. */
const LAYOUTS = ['#layout1', '#layout4', '#layout6', '#layout9'] as const;

/** What the panels show and hold while they are filled, swapped, zoomed and laid out at random. */
export async function measureWall(folder: string): Promise<Figure[]> {
  console.log(`${TIMES} changes of the panels with SEED=${SEED}`);
  return [...(await measureChannel(folder, 'polled')), ...(await measureChannel(folder, 'pushed'))];
}

/** Only web services before 9.6 push video, to pages that give the client a socket. */
const measureChannel = (folder: string, video: 'polled' | 'pushed'): Promise<Figure[]> =>
  ClientSite.use(
    folder,
    { recorders: ['testRoom', 'testRoom'], version: video === 'pushed' ? '9.5.0.0' : undefined },
    async (site) => {
      const page = await site.context.newPage();
      await page.addInitScript(await readProbe('pendingTimers'));
      await page.addInitScript(await bundleScript('bench/pages/advanced/shownPictures.ts'));
      await site.connectAll(page);
      await publish(page, 'modeChange', 'live');
      await waitFor('the maps', () => page.evaluate('KZ.controller.state.maps.length > 0'));
      if (video === 'pushed') await connectSocket(page, site.address);

      const keeper = new Keeper(site, page, await site.context.newCDPSession(page));
      const changes = `changes of panels with ${video} video`;
      const leftovers = await keeper.measure(changes, TIMES, changeAtRandom(page, site.demo), FIRST_ROUND);
      const { count, wrong } = await page.evaluate<{ count: number; wrong: string[] }>('shownPictures');
      const views = RECORDERS.flatMap((recorder) => site.demo.madeViews(recorder));
      const strays = views.filter(({ deletedAt }) => deletedAt.length !== 1).length;
      return [
        leftovers,
        {
          name: `${video} pictures, of ${count} looked at, in the panel of something else`,
          value: wrong.length,
          limit: 0,
          unit: '',
          beside: [...new Set(wrong)].slice(0, 3).join(', '),
        },
        {
          name: `digital-PTZ views, of ${views.length}, that were not deleted exactly once, ${video}`,
          value: strays,
          limit: 0,
          unit: '',
        },
      ];
    },
  );

/** Does one thing after the other to the panels, while some replies are held back, and empties them at the end. */
function changeAtRandom(page: Page, demo: DemoService): Act {
  let number = 0;
  return async (times) => {
    for (let time = 0; time < times; time++) {
      number += 1;
      const dice = diceFor(SEED, number);
      await steerReplies(demo, dice);
      if (dice(0) < 0.12) await page.locator(pick(dice, 1, LAYOUTS)).click();
      else await page.evaluate(chooseChange(dice));
    }
    demo.release('*');
    demo.release(urls.video);
    demo.release(urls.digitalPtz);
    await page.locator('#layout4').click();
    await page.evaluate("for (let panel = 0; panel < 48; panel++) KZ.publish('attachItemPanel', panel, -1)");
  };
}

async function steerReplies(demo: DemoService, dice: Dice): Promise<void> {
  const camera = 1 + Math.floor(dice(10) * 16);
  if (dice(11) < 0.1) demo.hold({ path: urls.video, camera });
  if (dice(12) < 0.05) demo.hold({ path: urls.digitalPtz, action: 'make' });
  if (dice(13) < 0.05) demo.release(urls.video);
  if (dice(14) < 0.05) demo.release(urls.digitalPtz);
}

function chooseChange(dice: Dice): string {
  const panel = Math.floor(dice(2) * 9);
  const other = Math.floor(dice(3) * 9);
  const recorder = pick(dice, 4, RECORDERS);
  // One camera has digital PTZ, and so comes more often.
  const camera = dice(5) < 0.3 ? 16 : 1 + Math.floor(dice(6) * 16);
  const items = 'KZ.controller.state.currentPanelItems.items';
  const attach = (item: string) => `KZ.publish('attachItemPanel', ${panel}, ${item})`;
  const findCamera = `KZ.controller.state.serversInfo.map(({ instance }) => instance)
    .find(({ server }) => server.id == ${recorder}).cameras.find(({ id }) => id == ${camera})`;
  const changes = [
    attach(findCamera),
    attach(findCamera),
    attach(findCamera),
    attach(`KZ.controller.state.maps[${Math.floor(dice(7) * 3)}]`),
    attach('-1'),
    `KZ.publish('zoomPanel', ${panel})`,
    `(() => {
      const [item, other] = [${panel}, ${other}].map((index) => ${items}[index]);
      if (item && other && item !== -1 && other !== -1 && ${panel !== other})
        KZ.publish('swapPanelItems', ${panel}, item, ${other}, other);
    })()`,
    `${items}.forEach((item, index) => {
      if (item !== -1 && item.digitalPtzTypes?.length) KZ.publish('createPanelDigitalPtz', index, 'panorama');
    })`,
    `KZ.publish('destroyPanelDigitalPtz', ${panel})`,
  ] as const;
  return pick(dice, 8, changes);
}
