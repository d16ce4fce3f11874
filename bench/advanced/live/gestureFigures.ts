import { setTimeout as sleep } from 'node:timers/promises';
import type { Locator, Page, Request } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import { diceFor, pick } from '../../../demo/pictures/dice';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { waitFor } from '../../../test/node/engines/waitFor';
import { ptzDirections } from '../../../www/scripts/api-v2/head/mediaTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Figure } from '../../Figure';
import { ClientSite, publish } from '../ClientSite';
import { attachCamera, showDepot, steered } from './showDepot';

/** `GESTURES=20` is a short run. */
const GESTURES = Number(process.env.GESTURES ?? 200);

const DEPOT = 2;

/** Milliseconds after which nobody will stop a camera any more: a stop that has failed is sent again. */
const PATIENCE = 5000;

type Act = (page: Page) => Promise<unknown>;

const send =
  (name: string, ...args: unknown[]): Act =>
  (page) =>
    publish(page, name, ...args);
const tell =
  (target: 'window' | 'document', event: string): Act =>
  (page) =>
    page.evaluate(`${target}.dispatchEvent(${event})`);
const attach =
  (panel: number, id: number): Act =>
  (page) =>
    attachCamera(page, panel, id);

/** Parts of an element by which it moves its camera, whose sides count from 0 to 1. */
type Place = readonly [x: number, y: number];
const areas: readonly [Place, ...Place[]] = [
  [0.9, 0.5],
  [0.1, 0.5],
  [0.5, 0.1],
  [0.1, 0.1],
];

const onPanel = (page: Page) => page.locator('.VideoPanel').first();
const onDrawer = (page: Page) =>
  page.locator('#ptzControlsDialog').getByRole('button', { name: 'Left', exact: true });

type Ending = { on: (page: Page) => Locator; end: Act; undo?: Act };

/** Whatever may end a press before, or in place of, its release. */
const endings: readonly Ending[] = [
  { on: onPanel, end: (page) => page.mouse.up() },
  { on: onPanel, end: (page) => page.mouse.move(5, 400) },
  { on: onPanel, end: tell('window', "new PointerEvent('pointercancel', { pointerId: 1 })") },
  { on: onPanel, end: tell('window', "new Event('blur')") },
  { on: onPanel, end: tell('document', "new Event('visibilitychange')") },
  { on: onPanel, end: send('zoomPanel', 2), undo: send('zoomPanel', 2) },
  { on: onPanel, end: attach(0, cameraIds.reception), undo: attach(0, cameraIds.yard) },
  { on: onPanel, end: send('modeChange', 'search'), undo: send('modeChange', 'live') },
  { on: onPanel, end: send('modeChange', 'configuration'), undo: send('modeChange', 'live') },
  { on: onDrawer, end: (page) => page.mouse.up() },
  { on: onDrawer, end: send('setPtzControlsPanel', 1), undo: send('setPtzControlsPanel', 0) },
  { on: onDrawer, end: send('hidePtzControlsDialog') },
];

/** Steers a camera beside playing ones, by presses that end in every way. In the second half no frame is answered. */
export const measureGestures = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot'] }, async (site) => {
    const { demo } = site;
    const page = await site.context.newPage();
    await site.connectAll(page);
    await showDepot(page);

    const judge = new Judge(page, demo);
    for (let number = 0; number < GESTURES; number++) {
      if (number === Math.floor(GESTURES / 2)) demo.hold(urls.video);
      const ending = endings[number % endings.length];
      if (ending) await judge.watch(ending, number);
    }
    // Last, the page is left in the middle of a press.
    await judge.watch({ on: onPanel, end: () => page.goto('about:blank') }, GESTURES);
    const { moves, late, stray } = judge;
    const beside = `${moves} moves`;
    return [
      {
        name: `cameras, of ${GESTURES} PTZ gestures, that moved on`,
        value: stray,
        limit: 0,
        unit: '',
        beside,
      },
      { name: 'moves that were sent after the end of their gesture', value: late, limit: 0, unit: '' },
    ];
  });

class Judge {
  moves = 0;
  /** Moves that were sent while nobody steered. */
  late = 0;
  /** Gestures after which the camera went on. */
  stray = 0;
  #isSteering = false;

  constructor(
    private readonly page: Page,
    private readonly demo: DemoService,
  ) {
    page.on('request', (request) => this.#judge(request));
  }

  #judge(request: Request): void {
    const direction = new URLSearchParams(request.postData() ?? '').get('dir');
    if (!request.url().endsWith(urls.ptz) || !direction || direction === ptzDirections.none) return;
    this.moves += 1;
    if (!this.#isSteering) this.late += 1;
  }

  async watch({ on, end, undo }: Ending, number: number): Promise<void> {
    const { page, demo } = this;
    const dice = diceFor('gestures', number);
    if (on === onDrawer) {
      await publish(page, 'showPtzControlsDialog');
      await publish(page, 'setPtzControlsPanel', 0);
    } else await publish(page, 'hidePtzControlsDialog');
    const box = await on(page).boundingBox();
    if (!box) throw new Error('There is nothing to press.');
    const [x, y] = on === onDrawer ? [0.5, 0.5] : pick(dice, 1, areas);
    await page.mouse.move(box.x + x * box.width, box.y + y * box.height);
    this.#isSteering = true;
    await page.mouse.down();
    await sleep(200 * dice(2)); // often before anybody has answered
    await end(page);
    await page.evaluate('0'); // what was sent before is known now
    this.#isSteering = false;
    const isAtRest = () => steered.every((id) => !demo.getPtzPosition(DEPOT, id).isMoving);
    // A move may still be on its way when nothing moves yet.
    await waitFor('the last commands', () => demo.requests(urls.ptz).every(({ endedAt }) => endedAt));
    await waitFor('a camera at rest', isAtRest, PATIENCE).catch(() => {
      this.stray += 1;
    });
    await page.mouse.up();
    await undo?.(page);
  }
}
