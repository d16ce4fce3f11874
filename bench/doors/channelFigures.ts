import { setTimeout as sleep } from 'node:timers/promises';
import { range, xor } from 'es-toolkit';
import { chromium, type Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import { diceFor } from '../../demo/pictures/dice';
import { cameraIds } from '../../demo/site/depot/cameras';
import type { BrokerSocket } from '../../demo/steering';
import { findChromium } from '../../scripts/chromium.mjs';
import { waitFor } from '../../test/node/engines/waitFor';
import { pubSubTopic } from '../../www/scripts/api-v2/head/channelTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';

/** `CUTS=10` is a short run. With the `SEED` that an earlier run has printed, the same things happen. */
const CUTS = Number(process.env.CUTS ?? 100);
const SEED = Number(process.env.SEED ?? Date.now() % 100_000);

const SUBSCRIPTIONS = 50;

/** Milliseconds in which the channel has to be back: the longest wait before a new socket, and a bit. */
const PATIENCE = 40_000;

/** Every topic but video, with arguments that carry a mark to its subscribers. */
const marked: Record<Exclude<keyof typeof pubSubTopic, `video${string}`>, (mark: number) => unknown[]> = {
  server: (id) => [{ id, login: false }],
  serverStatus: (mark) => [mark],
  devices: (id) => [[{ id }]],
  cameraOsd: (cameraId) => [[{ cameraId, osdInfo: {} }]],
  users: (mark) => [[{ name: `${mark}` }]],
  userGroups: (mark) => [[{ name: `${mark}` }]],
  cameras: (id) => [[{ id }]],
  activeUsers: (mark) => [[{ username: `${mark}` }]],
  triggers: (id) => [id, 'Siren', 1],
  motion: (id) => [id, true],
  loss: (id) => [id, true],
  plugins: (mark) => [[{ name: `${mark}` }]],
  deviceConnection: (id) => [id, true],
  cameraConnection: (id) => [id, true],
  avgFrameSize: (id) => [id, 1],
  securityIntegrationDevices: (id) => [[{ id }]],
  securityIntegrationSensors: (id) => [id, []],
  securityIntegrationSensorStatus: (deviceId) => [{ deviceId, sensorId: 1 }],
  securityIntegrationDeviceConnection: (id) => [id, 5],
  associations: (cameraId) => [[{ cameraId }]],
};
const topics = Object.keys(marked) as (keyof typeof marked)[];

/** Cuts the connections of a host page that subscribes to everything, at the worst moments. */
export async function measureChannel(pages: string): Promise<Figure[]> {
  console.log(`${CUTS} cuts with SEED=${SEED}`);
  const demo = await DemoService.start({ version: '9.5.0.0' });
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.goto(`${pages}doors/channel.html`);
    await page.waitForFunction("document.title === 'ready'");
    await page.addScriptTag({ url: `${pages}scripts/kzweb2.js` });
    await page.evaluate(`connect('${demo.url}', '${cameraIds.mainGate}')`);
    return await new ChannelRun(page, demo).run();
  } finally {
    await browser.close();
    await demo.stop();
  }
}

class ChannelRun {
  readonly #dice = diceFor('cuts', SEED);
  #throws = 0;
  #mark = 9_000_000;
  #wrongTopics = 0;
  #wrongDeliveries = 0;

  constructor(
    private readonly page: Page,
    private readonly demo: DemoService,
  ) {}

  async run(): Promise<Figure[]> {
    for (const index of range(SUBSCRIPTIONS)) {
      const name = topics[index % topics.length];
      for (const crowd of ['overSocket', 'byPolling'] as const)
        await this.#ask(crowd, `subscribe('${name}')`);
    }
    for (const _ of range(CUTS)) {
      await this.#cut();
      await this.#fill();
      await this.#check();
    }
    const figure = (name: string, value: number, limit = 0): Figure => ({ name, value, limit, unit: '' });
    return [
      figure(`topics that the broker held wrongly, after ${CUTS} cuts together`, this.#wrongTopics),
      figure('publications that did not reach each subscriber once', this.#wrongDeliveries),
      figure('sockets of the channel at a time', countMostAtATime(this.demo.brokerSockets()), 1),
      figure(
        'requests that further subscribers add to a cycle of polling',
        await this.#countFurtherRequests(),
      ),
      figure('sockets, timers and promises that a closed channel leaves', await this.#countLeft()),
    ];
  }

  /** Cuts the network, in peace or while the broker owes confirmations, and perhaps once more during the renewal. */
  async #cut(): Promise<void> {
    const { demo } = this;
    demo.setBroker({ givesOtherIds: this.#isSo(), holdsConfirmations: this.#isSo() });
    if (this.#isSo()) await this.#comeAndGo();
    demo.cutConnections();
    if (this.#isSo()) {
      const earlier = demo.brokerSockets().length;
      await waitFor('a renewal', () => demo.brokerSockets().at(earlier)?.subscriptions.length, PATIENCE);
      if (this.#isSo()) await this.#comeAndGo();
      if (this.#isSo()) demo.cutConnections();
    }
    demo.setBroker({ holdsConfirmations: false });
  }

  /** Some topics get and lose subscribers, and one loses all while another comes. All of it stays under way. */
  async #comeAndGo(): Promise<void> {
    const topic = this.#topic();
    const steps = [
      `leave('${this.#topic()}')`,
      `subscribe('${topic}')`,
      `leave('${topic}')`,
      `subscribe('${this.#topic()}')`,
    ];
    for (const step of steps) await this.page.evaluate(`void overSocket.${step}`);
    await sleep(this.#roll() * 20);
  }

  /** Whoever was refused or has left is replaced. */
  async #fill(): Promise<void> {
    await waitFor('answers to all', async () => (await this.#ask('overSocket', 'waiting')) === 0, PATIENCE);
    const isFull = async () => {
      if ((await this.#ask<number>('overSocket', 'count()')) >= SUBSCRIPTIONS) return true;
      await this.#ask('overSocket', `subscribe('${this.#topic()}')`);
      return false;
    };
    await waitFor('all subscribers', isFull, PATIENCE);
  }

  async #check(): Promise<void> {
    const compare = async () => {
      const [socket, ...others] = this.demo.brokerSockets().filter(({ closedAt }) => closedAt === undefined);
      const held = new Set(socket?.subscriptions.map(({ topic }) => topic));
      return xor([...held], await this.#ask<string[]>('overSocket', 'topics()')).length + others.length;
    };
    this.#wrongTopics += await settle(compare);
    const mark = this.#publish();
    // Everything comes in its order, so whatever was published twice is there before the next.
    const next = this.#publish();
    await settle(() => this.#ask('overSocket', `countWrong('${next}')`));
    this.#wrongDeliveries += await this.#ask<number>('overSocket', `countWrong('${mark}')`);
  }

  #publish(): number {
    const mark = ++this.#mark;
    for (const name of topics) {
      const topic = pubSubTopic[name].rawTopicStr.replace('{0}', `${cameraIds.mainGate}`);
      this.demo.publish(topic, marked[name](mark));
    }
    return mark;
  }

  /** Polling has come through the cuts when all its subscribers still cost one cycle, and no more than a few do. */
  async #countFurtherRequests(): Promise<number> {
    const many = await this.#countRequestsOfCycle();
    await this.#ask('byPolling', 'close()');
    for (const name of topics) await this.#ask('fewByPolling', `subscribe('${name}')`);
    return many - (await this.#countRequestsOfCycle());
  }

  /** Each begins with the list of recorders. */
  async #countRequestsOfCycle(): Promise<number> {
    this.demo.forgetRequests();
    const starts = () =>
      this.demo.requests().flatMap(({ path }, index) => (path === urls.getServerList ? [index] : []));
    await waitFor('two cycles of polling', () => starts().length > 2, PATIENCE);
    const [, start = 0, end = 0] = starts();
    return end - start;
  }

  async #countLeft(): Promise<number> {
    for (const crowd of ['overSocket', 'fewByPolling'] as const) await this.#ask(crowd, 'close()');
    return settle(async () => {
      const sockets = this.demo.brokerSockets().filter(({ closedAt }) => closedAt === undefined);
      const held = 'pendingTimers.size + overSocket.waiting + byPolling.waiting + fewByPolling.waiting';
      return sockets.length + (await this.page.evaluate<number>(held));
    });
  }

  #roll(): number {
    return this.#dice(this.#throws++);
  }

  #topic(): string | undefined {
    return topics[Math.floor(this.#roll() * topics.length)];
  }

  #isSo(): boolean {
    return this.#roll() < 0.5;
  }

  #ask<Answer>(crowd: 'overSocket' | 'byPolling' | 'fewByPolling', what: string): Promise<Answer> {
    return this.page.evaluate<Answer>(`${crowd}.${what}`);
  }
}

/** What a count has come to when it is 0, or at the latest after five seconds. */
async function settle(count: () => Promise<number>): Promise<number> {
  await waitFor('nothing', async () => (await count()) === 0, 5000).catch(() => {});
  return count();
}

const countMostAtATime = (sockets: readonly BrokerSocket[]): number =>
  Math.max(
    ...sockets.map(
      ({ openedAt }) =>
        sockets.filter(
          (other) => other.openedAt <= openedAt && openedAt < (other.closedAt ?? Number.POSITIVE_INFINITY),
        ).length,
    ),
  );
