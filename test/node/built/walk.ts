import { isEqual } from 'es-toolkit';
import { expect, vi } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Device, Release } from './Device';
import { type Disturbance, ENDS } from './disturbances';
import type { Journey } from './journeys';
import { readConfiguration, type Site } from './Site';

/** In milliseconds. Less than the minute after which the keep-alives would mend what has gone wrong. */
const WAITING = { timeout: 45_000, interval: 25 };

/** Of what a recorder holds. */
const LISTS = [
  urls.getCameraList,
  urls.audio,
  urls.getViewList,
  urls.tours,
  urls.eventMonitoring,
  urls.groups,
  urls.trigger,
  urls.securityIntegrationDevices,
  urls.analyticRules,
  urls.archiveTargets,
  urls.bookmarkCases,
];

const eventually = (look: () => Promise<unknown>, expected: unknown) =>
  vi.waitFor(async () => expect(await look()).toEqual(expected), WAITING);

/** What keeps the device from being connected to the site, if anything. */
async function findLacks(device: Device, { demo }: Site): Promise<string[]> {
  const answered = await device.getAnswered();
  const lists = LISTS.filter((path) => !answered.includes(demo.url + path));
  if (lists.length > 0) return lists;
  return (await device.page.getByText('1 Servers Connected').count()) === 1 ? [] : ['a log-in'];
}

/** Goes on to the end of a journey, or as far as a step that is held. */
async function travel(device: Device, journey: Journey, isHeld = () => false): Promise<void> {
  await eventually(async () => {
    if (isHeld()) return [];
    await journey.goOn();
    return findLacks(device, journey.site);
  }, []);
}

/** Goes a journey undisturbed, and gives its steps. */
export async function walk(device: Device, journey: Journey): Promise<readonly string[]> {
  await device.beginJourney();
  await journey.begin();
  await travel(device, journey);
  await expectOutcome(device, journey);
  return [...device.steps];
}

/** Disturbs a journey at one of its steps. Gives false when that did not come: some are a matter of timing. */
export async function walkDisturbed(
  device: Device,
  journey: Journey,
  step: string,
  disturb: Disturbance,
): Promise<boolean> {
  let release: Release | undefined;
  await device.beginJourney();
  device.hold(step, (given) => {
    release = given;
  });
  await journey.begin();
  await travel(device, journey, () => release !== undefined);
  if (!release) return false;

  const wasConfirmed = await journey.isConfirmed();
  await disturb(device, release);

  const mayBeUndone = !wasConfirmed && ENDS.includes(disturb);
  if (mayBeUndone && (await isBackAtOrigin(device, journey))) {
    const { site } = journey.origin;
    if (site) await eventually(() => findLacks(device, site), []);
  } else {
    await travel(device, journey);
    await expectOutcome(device, journey);
  }
  return true;
}

async function isBackAtOrigin(device: Device, { origin }: Journey): Promise<boolean> {
  await device.page.getByRole('heading', { name: /^(Get Started|Live)$/ }).waitFor();
  return isEqual(await readConfiguration(device), origin.configuration);
}

async function expectOutcome(device: Device, journey: Journey): Promise<void> {
  await vi.waitFor(
    async () => expect(await readConfiguration(device)).toEqual(await journey.getOutcome()),
    WAITING,
  );
  // The application may have asked its last question and still wait for the answer, as in a second refresh.
  await eventually(() => device.runOutOfRequests().then(() => findLacks(device, journey.site)), []);
  expect(device.crashes).toEqual([]);
}
