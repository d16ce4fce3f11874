/**
 * Disturbs the built application at every step of its three ways to a connection: nothing that was confirmed may be
 * lost, nothing may be stored by halves, and it must end up connected without the user's help. A reset of all data must
 * end with a first run.
 *
 * The steps take turns with the disturbances. With `EVERY_CASE=1` each step gets them all, which takes some minutes.
 */
import { afterAll, test } from 'vitest';
import { build } from './build';
import { Device, type Release } from './Device';
import { DISTURBANCES } from './disturbances';
import { adding, type Journey, restoring, starting } from './journeys';
import { NOTHING, readConfiguration, Site } from './Site';
import { OPERATOR, resetAllData, title } from './user';
import { walk, walkDisturbed } from './walk';

const ADMINISTRATOR = { username: 'admin', password: 'gate' };

const gate = await Site.start({ recorder: OPERATOR });
const gateOfAdministrator = await Site.start({ recorder: ADMINISTRATOR });
const tessaly = await Site.start({ tessaly: OPERATOR });
const tessalyAndGate = await Site.start({ tessaly: OPERATOR, recorder: ADMINISTRATOR });
afterAll(() =>
  Promise.all([gate, gateOfAdministrator, tessaly, tessalyAndGate].map(({ demo }) => demo.stop())),
);

/** Brings a device to the beginning of a journey. */
type Prepare = (device: Device) => Promise<Journey>;

async function setUp(device: Device, site: Site): Promise<void> {
  const [service] = (await readConfiguration(device)).services;
  if (service?.slug !== site.slug) await walk(device, restoring(device, site));
}

const start =
  (site: Site): Prepare =>
  async (device) => {
    await setUp(device, site);
    return starting(device, site);
  };

const add =
  (site: Site): Prepare =>
  async (device) => {
    await device.loadAfresh();
    return adding(device, site);
  };

const restore =
  (site: Site, before: Site): Prepare =>
  async (device) => {
    await setUp(device, before);
    return restoring(device, site, before);
  };

/** Where the vault is written or read, most is at stake in a reload. */
function chooseCases(steps: readonly string[]) {
  const all = Object.entries(DISTURBANCES);
  const inFixedOrder = steps.filter((step) => !step.includes('/service.web')).toSorted(); // that one comes by a timer
  return inFixedOrder.flatMap((step, index) =>
    all
      .filter(
        ([name], turn) =>
          process.env.EVERY_CASE ||
          turn === index % all.length ||
          (name === 'a reload' && step.includes('vault')),
      )
      .map(([name, disturb]) => ({ step, name, disturb })),
  );
}

test.concurrent.for([
  { way: 'a start with the log-in of a recorder', prepare: start(gate) },
  { way: 'a start with the Tessaly log-in', prepare: start(tessalyAndGate) },
  { way: 'adding a recorder with a log-in', prepare: add(gate) },
  { way: 'adding a web service with the Tessaly log-in', prepare: add(tessaly) },
  { way: 'restoring a recorder with a log-in', prepare: restore(gateOfAdministrator, gate) },
  { way: 'restoring the Tessaly log-in', prepare: restore(tessalyAndGate, gate) },
])(
  '$way survives a reload, a pause or a dead spot at every step',
  async ({ prepare }, { expect, onTestFinished }) => {
    const device = await Device.start(build);
    onTestFinished(() => device.page.close());
    await device.loadAfresh();
    const cases = chooseCases(await walk(device, await prepare(device)));

    let disturbed = 0;
    for (const { step, name, disturb } of cases) {
      const wasReached = await walkDisturbed(device, await prepare(device), step, disturb).catch((cause) => {
        throw new Error(`After ${name} at "${step}". The steps were: ${device.steps.join(', ')}`, { cause });
      });
      disturbed += Number(wasReached);
    }
    expect(disturbed).toBeGreaterThan(Math.max(15, cases.length * 0.8)); // or the test has lost its grip
  },
);

test.concurrent.for<{ what: string; disturb: (device: Device, release: Release) => Promise<void> }>([
  { what: 'a reload', disturb: (device) => device.load() },
  {
    what: 'a pause',
    async disturb(device, release) {
      await device.announce('pause');
      release(true);
    },
  },
  {
    what: 'a dead spot',
    async disturb(device, release) {
      await device.setOnline(false);
      release(false);
    },
  },
  { what: 'a web service that never answers', disturb: async () => undefined },
])('$what leaves nothing of what is being reset', async ({ disturb }, { expect, onTestFinished }) => {
  const device = await Device.start(build);
  onTestFinished(() => device.page.close());
  await device.loadAfresh();
  await walk(device, restoring(device, tessalyAndGate));
  await device.leaveUntouched();
  await device.beginJourney();
  const held = new Promise<Release>((resolve) => device.hold('GET /logout.web 1', resolve));

  await resetAllData(device.page);
  await disturb(device, await held);
  await title(device.page, 'Get Started').waitFor();
  expect([await readConfiguration(device), await device.countSecrets()]).toEqual([NOTHING, 0]);
  expect(device.crashes).toEqual([]);
});
