import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page, Request } from 'playwright';
import type { RecorderName } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { Installation, PHONE, readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';

const PROBES = ['lists/drawn', 'lists/rows', 'lists/cameraDocuments'];

/** Milliseconds that a recorder takes to tell of its cloud copies: those of all come in over some seconds. */
const COPIES_LATENCY = 400;

/** Milliseconds in which fifty recorders with a hundred cameras each come up, also while the machine does much else. */
const START_PATIENCE = 120_000;

/** Milliseconds after which a row that is on the screen has asked for its picture. */
const RESTING_TIME = 500;

/** Milliseconds after which a change is stored, if it is to be stored at all. */
export const WRITING_TIME = 1500;

/** For as long as a finger stays on the screen, in milliseconds. */
export const TAP = { delay: 80 };

/** The application on a phone, and the recorders of its site. */
export class Visit {
  private constructor(
    readonly page: Page,
    readonly devTools: CDPSession,
    readonly installation: Installation,
    readonly recorders: readonly RecorderName[],
  ) {}

  static use<Result>(
    recorders: readonly RecorderName[],
    measure: (visit: Visit) => Promise<Result>,
  ): Promise<Result> {
    return Installation.use({ recorders }, async (installation) => {
      const browser = await installation.launch();
      await browser.addInitScript(storeSite(installation.demo.url));
      for (const probe of PROBES) await browser.addInitScript(await readProbe(probe));
      const page = await browser.newPage();
      return measure(new Visit(page, await browser.newCDPSession(page), installation, recorders));
    });
  }

  /** Starts the application, and waits until all recorders are up and nothing more is stored. */
  async start(url: string): Promise<void> {
    const { demo } = this.installation;
    demo.forgetRequests();
    demo.delay(urls.archiveTargets, COPIES_LATENCY);
    await this.page.goto(url);
    // On a busy machine, a question is sent once more where the answer takes long.
    const listReady = () =>
      new Set(demo.requests(urls.archiveTargets).map(({ query }) => new Map(query).get('s')));
    await waitFor('all recorders', () => listReady().size >= this.recorders.length, START_PATIENCE);
    await sleep(COPIES_LATENCY + WRITING_TIME);
  }

  /** Goes to a page by the menu. */
  async open(name: string): Promise<void> {
    await this.page.getByRole('button', { name: 'Menu' }).click(TAP);
    await this.page.getByRole('button', { name, exact: true }).click(TAP);
    await this.page.locator(ROWS).first().waitFor();
  }

  /** Turns the wheel over the list until it has moved by so many screens. */
  async scroll(screens: number, screensPerSecond: number): Promise<void> {
    const { width, height } = PHONE;
    await this.devTools.send('Input.synthesizeScrollGesture', {
      x: width / 2,
      y: height / 2,
      yDistance: -screens * height,
      speed: screensPerSecond * height,
    });
  }

  /** How many thumbnails are asked for when something happens, once all of them have come. */
  async countThumbnails(happen: () => Promise<void>): Promise<number> {
    const { page } = this;
    const underWay = new Set<Request>();
    let asked = 0;
    const onRequest = (request: Request) => {
      if (!request.url().includes(urls.cachedThumbnail)) return;
      underWay.add(request);
      asked += 1;
    };
    const onEnd = (request: Request) => underWay.delete(request);
    page.on('request', onRequest).on('requestfinished', onEnd).on('requestfailed', onEnd);
    await happen();
    for (let before = -1; underWay.size > 0 || before !== asked; await sleep(RESTING_TIME)) before = asked;
    page.off('request', onRequest).off('requestfinished', onEnd).off('requestfailed', onEnd);
    return asked;
  }
}

/** Recorders of a hundred cameras each. */
export const createCampuses = (count: number) => Array<'campus'>(count).fill('campus');

export const ROWS = 'li[data-index]';

/** At which a list is scrolled, in screens a second. */
export const SPEED = 3;
