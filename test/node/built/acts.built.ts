/**
 * Opens a gate, holds a trigger on, steers a camera, sends it to presets, and talks: with each hand that people have, past a
 * request that is lost, and in a window that is hidden meanwhile. What has reached the site counts.
 */
import type { Locator, Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import type { SteeredRequests } from '../../../demo/steering';
import { securityIntegrationsSensorAction as actions } from '../../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { addDemo } from './addDemo';
import { panel as browserPanel, connect, openAfresh, row, serveClient } from './browserClient';
import { build } from './build';
import { HANDS, type Hand, pressEnter, pressWithFinger, setHidden } from './hands';
import { button, openPage, panel, title } from './user';

const DEPOT = 2;

/** @param what is tried, which a failure names */
const until = (look: () => unknown, what?: string) =>
  expect.poll(look, { timeout: 30_000, interval: 50, message: what });

/** The next of these requests never arrives, and nobody hears that. */
const lose = (demo: DemoService, which: SteeredRequests) => demo.answerOne(which, { fault: 'silence' });

const noAnswer = (page: Page, name: string) =>
  page.getByText(`No answer about ${name}. The action may have been carried out.`);

/**
 * Counts the requests that arrived, also those that a fault left without effect. The demo's lists
 * of commands hold what was carried out.
 */
const countPosts = (demo: DemoService, path: string) =>
  demo.requests(path).filter(({ method }) => method === 'POST').length;

type Opened = { demo: DemoService; page: Page };

/** In which a client shows a mechanical camera, with all that steers it. */
type Steering = Opened & { getPreset(name: string): Promise<Locator> };

async function openMobileClient(list: string): Promise<Opened> {
  const { demo, device, page } = await addDemo(build, {});
  onTestFinished(() => expect(device.crashes).toEqual([]));
  await openPage(page, list);
  return { demo, page };
}

async function steerInMobileClient(): Promise<Steering> {
  const { demo, page } = await openMobileClient('Cameras');
  await button(page, 'Container Yard').click();
  await title(page, 'Live').waitFor();
  await panel(page, 'Container Yard').click();
  // Here the presets have a page of their own, and each call opens it anew. A test therefore asks
  // for the preset again before each press instead of keeping the locator.
  const getPreset = async (name: string) => {
    await pressEnter(button(page, 'PTZ Presets')); // a tap soon after another one would count as its second half
    await title(page, 'PTZ Presets').waitFor();
    return button(page, name);
  };
  return { demo, page, getPreset };
}

async function openBrowserClient(): Promise<Opened> {
  const { demo, address } = await serveClient({ recorders: ['depot'] });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  await connect(page, 'Harbour Depot');
  await button(page, 'Live').click();
  return { demo, page };
}

async function steerInBrowserClient(): Promise<Steering> {
  const { demo, page } = await openBrowserClient();
  await row(page, 'Container Yard').dblclick();
  await browserPanel(page, 1, 'Container Yard').click();
  await button(page, 'PTZ controls').click();
  return { demo, page, getPreset: async (name) => page.getByRole('button', { name }) };
}

const steering = [
  { client: 'mobile', open: steerInMobileClient },
  { client: 'browser', open: steerInBrowserClient },
];

test.each(steering)('$client client: a camera turns for as long as somebody presses', async ({ open }) => {
  const { demo, page } = await open();
  const position = () => demo.getPtzPosition(DEPOT, cameraIds.yard);
  const countMoves = () => demo.ptzCommands().filter(({ kind }) => kind === 'move').length;
  const seeStop = (what: string) => until(() => position().isMoving, what).toBe(false);

  for (const [index, { by, press, isReader }] of HANDS.entries()) {
    // Read before the press, as the point from which the way is measured. The turns go right and
    // left by turns, so the distance is taken without its sign.
    const { pan } = position();
    // By that measure of 30 degrees a second, 17 degrees take almost 0.6 seconds. A held press
    // that ended by itself after half a second would stop at 15 and fail here.
    const leastWay = isReader ? 2 : 17; // degrees: a screen reader's press lasts half a second, which makes 15
    const turn = () => until(() => Math.abs(position().pan - pan), by).toBeGreaterThan(leastWay);
    await press(button(page, index % 2 ? 'Left' : 'Right'), turn);
    await seeStop(by);
    // After the third hand there must be three moves: a press sends one, however long it lasts.
    expect(countMoves(), by).toBe(index + 1);
  }
  const setOff = () => until(() => position().isMoving).toBe(true);
  // The stop is awaited while the finger is still down, so it comes from the hiding and not from
  // letting go.
  await pressWithFinger(button(page, 'Left'), async () => {
    await setOff();
    await setHidden(page, true);
    await seeStop('a window that is hidden');
    await setHidden(page, false);
  });
  const isStop = { path: urls.ptz, action: 'stop' };
  // From here the stops go unanswered until the release below. The requests are forgotten before
  // the press, so that the count begins with its move.
  demo.answer(isStop, { fault: 'silence' });
  demo.forgetRequests();
  await pressWithFinger(button(page, 'Right'), setOff);
  // The move, and two stops where the first may have overtaken it.
  await until(() => countPosts(demo, urls.ptz), 'a stop that is lost').toBeGreaterThan(3);
  demo.release(isStop);
  await seeStop('a stop that is lost');
  // One move for each hand, one for the hidden window, one for the lost stop: repeating a stop
  // must not repeat the move. Forgetting the requests has left these commands in place.
  expect(countMoves()).toBe(HANDS.length + 2);
});

test.each(steering)('$client client: a camera goes to each preset that is chosen', async ({ open }) => {
  const { demo, page, getPreset } = await open();
  // Takes the values of the preset commands and drops other kinds. The first two hands choose
  // Weighbridge and then Containers, which gives '2' and '1'.
  const presets = () => demo.ptzCommands().flatMap(({ kind, value }) => (kind === 'preset' ? [value] : []));
  const expected: string[] = [];
  for (const [index, { by, press }] of HANDS.entries()) {
    await press(await getPreset(index % 2 ? 'Containers' : 'Weighbridge'));
    expected.push(index % 2 ? '1' : '2');
    // The whole list is compared, so a command that came twice would make it too long for good.
    await until(presets, by).toEqual(expected);
  }
  const isPreset = { path: urls.ptz, action: 'preset' };
  // Keeps the request on its way until the window is hidden, so that its answer finds the client
  // in the background.
  demo.hold(isPreset);
  await pressWithFinger(await getPreset('Containers'));
  await setHidden(page, true);
  demo.release(isPreset);
  await until(presets, 'a window that is hidden').toEqual([...expected, '1']);
  await setHidden(page, false);

  // The camera does not hear of this one, and the client must not send it again of its own accord:
  // the list stays as it was.
  lose(demo, isPreset);
  await pressWithFinger(await getPreset('Weighbridge'));
  await noAnswer(page, 'Container Yard').waitFor();
  expect(presets()).toEqual([...expected, '1']);
});

test('mobile client: a gate obeys each press once', async () => {
  const { demo, page } = await openMobileClient('Doors');
  await button(page, 'Main Gate').click();
  await title(page, 'Main Gate').waitFor();
  await panel(page, 'Main Gate').waitFor(); // it makes room for itself above the actions
  const done = () => demo.sensorActions().map(({ action }) => action);
  const [unlock, lock] = [button(page, 'Unlock, Main Gate Lock'), button(page, 'Lock, Main Gate Lock')];
  const expected: number[] = [];
  for (const [index, { by, press }] of HANDS.entries()) {
    await press(index % 2 ? lock : unlock);
    expected.push(index % 2 ? actions.lock : actions.unlock);
    await until(done, by).toEqual(expected);
  }
  const isAction = { path: urls.securityIntegrationsDeviceSensors, method: 'POST' };
  demo.hold(isAction);
  await pressWithFinger(lock);
  await setHidden(page, true);
  demo.release(isAction);
  await until(done, 'a window that is hidden').toEqual([...expected, actions.lock]);
  await setHidden(page, false);

  // Here only the answer is lost: the unlocking is in the list at the end, unlike the lost preset
  // above. Both lead to the same notice, which leaves open what happened. Sending it again would
  // add another entry.
  demo.answerOne(isAction, { fault: 'cut' });
  await pressWithFinger(unlock);
  await noAnswer(page, 'Main Gate Lock').waitFor();
  expect(done()).toEqual([...expected, actions.lock, actions.unlock]);
});

/** Where a client lists triggers, each by its control and by the row that tells its state. */
type Triggers = Opened & {
  getControl(name: string): Locator;
  getRow(name: string): Locator;
  /**
   * Comes with the client, since not each hand works on each kind of control. The counts in the
   * test use its length and not that of HANDS.
   */
  hands: typeof HANDS;
};

async function openTriggersInMobileClient(): Promise<Triggers> {
  const { demo, page } = await openMobileClient('Soft Triggers');
  const getControl = (name: string) => button(page, name);
  const getRow = (name: string) => page.getByRole('listitem').filter({ has: getControl(name) });
  return { demo, page, getControl, getRow, hands: HANDS };
}

async function openTriggersInBrowserClient(): Promise<Triggers> {
  const { demo, page } = await openBrowserClient();
  await button(page, 'Soft Triggers').click();
  const getControl = (name: string) => page.getByRole('checkbox', { name });
  const getRow = (name: string) => page.getByRole('row').filter({ hasText: name });
  const hands = HANDS.filter(({ by }) => by !== 'the enter key'); // it ticks nothing
  return { demo, page, getControl, getRow, hands };
}

test.each([
  { client: 'mobile', open: openTriggersInMobileClient },
  { client: 'browser', open: openTriggersInBrowserClient },
])('$client client: a trigger is held on from one press to the next', async ({ open }) => {
  const { demo, page, getControl, getRow, hands } = await open();
  const see = (name: string, state: string) => getRow(name).getByText(state, { exact: true }).waitFor();
  const switchAll = async (state: string, { press }: Hand) => {
    // In turn, since two quick taps on the same one count as one.
    for (const name of ['Siren', 'Yard Lights']) {
      await press(getControl(name));
      await see(name, state);
    }
  };
  for (const [index, hand] of hands.entries()) {
    await switchAll('Alarm', hand);
    await switchAll('Normal', hand);
    // Two triggers go on and off again, yet the count grows by two: a hold is one entry from its
    // start to its end, however often it is renewed. After three hands that makes six.
    expect(demo.triggerSwitches(), hand.by).toHaveLength(2 * (index + 1));
  }

  await pressWithFinger(getControl('Siren'));
  await see('Siren', 'Alarm');
  demo.forgetRequests();
  // One repetition gets lost. With one every two seconds that leaves a gap of four, still under
  // the five after which a trigger goes off.
  lose(demo, { path: urls.trigger, method: 'POST' });
  await setHidden(page, true);
  // What is switched on only once goes off after five seconds, and it is repeated every two.
  await until(() => countPosts(demo, urls.trigger), 'a window that is hidden').toBeGreaterThan(3);
  await setHidden(page, false);
  await pressWithFinger(getControl('Siren'));
  await see('Siren', 'Normal');
  // The one more is the Siren's last hold. Had it gone off in between and on again, there would be
  // another entry.
  expect(demo.triggerSwitches()).toHaveLength(2 * hands.length + 1);
});

test('mobile client: a speaker says what is said during a press', async () => {
  const { demo, page } = await openMobileClient('Audio Devices');
  await button(page, 'Gate Speaker').click();
  await title(page, 'Gate Speaker').waitFor();
  // The button changes its name when a talk begins and ends, so the locator has to fit both names.
  const talk = page.getByRole('button', { name: /^(Talk|Stop Talking)$/ });
  /** Waits until a second has been heard. */
  const speak = async (what: string) => {
    // Counted from what was heard before, so that earlier talks don't help: with 3 pieces then, it
    // waits for at least 8.
    const before = demo.talkBack().length;
    await until(() => demo.talkBack().length, what).toBeGreaterThan(before + 4);
  };
  const seeEnd = () => button(page, 'Talk').waitFor();

  for (const { by, press, isReader } of HANDS) {
    await press(talk, () => speak(by));
    if (isReader) await press(talk); // which can hold nothing, and so talks until the next press
    await seeEnd();
  }
  // Hits the first piece of the coming talk. The five that are awaited next have to follow it, so
  // a loss must not end the talk.
  lose(demo, { path: urls.audio, action: 'talk' });
  await pressWithFinger(talk, async () => {
    await speak('a piece that is lost');
    await setHidden(page, true);
    await seeEnd();
    await setHidden(page, false);
  });
  await seeEnd();
  // The lost piece arrived as a request but was not heard, so the two counts differ by one. It is
  // polled, since the last pieces may still be under way.
  await until(() => countPosts(demo, urls.audio) - demo.talkBack().length).toBe(1);
});
