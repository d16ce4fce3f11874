/*
 * Plays the page against a demo site with one recorder and three triggers, on a clock that the
 * tests move by hand. `openPage` connects the site and waits until the triggers are listed. The
 * tests then hold back, release or replace answers of the demo to catch a switch halfway. What
 * came of it is read from the rows, the message dialog and the requests that reached the demo.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { DemoOptions } from '../../../../../demo/steering';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import ServerActions from '../../actions/ServerActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import TapActions from '../../actions/TapActions';
import UiStateActions from '../../actions/UiStateActions';
import { appFlux } from '../../libs/appFlux';
import { ListTypes } from '../../libs/ListTypes';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import ServerStore from '../../stores/ServerStore';
import { resetAllData } from '../../utils/storage/container';
import { SoftTriggersPage } from './SoftTriggersPage';

beforeEach(() => {
  forgetRun();
  stateContainer.dispatch(resetAllData()); // the filter text
});

/**
 * The options of a test come last, so they win over the defaults. Once this resolves, the rows are
 * there to be tapped.
 */
async function openPage(options: DemoOptions = {}) {
  const site = await connectSite(
    { recorders: ['depot'], longSessionIds: true, ...options },
    { useCredentials: false },
  );
  await page.viewport(390, 844);
  const { container } = render(<SoftTriggersPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  await see('Displaying 3 soft triggers.');
  return site;
}

type Site = Awaited<ReturnType<typeof openPage>>;

function getDepot(): KZWEB2.Server {
  const [depot] = ServerStore.getServers();
  if (!depot) throw new Error('A recorder was expected.');
  return depot;
}

const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const find = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Names in document order, so a comparison checks the order of the rows as well as their names.
 */
const getRows = () => [...document.querySelectorAll('[data-row-name]')].map((row) => row.textContent);
/** What the rows say behind the name of the recorder. */
const getStates = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent?.split('Harbour Depot')[1]);
const getMessage = () => ApplicationStore.getMessageDialogData()?.message;
const expectHeld = (name: string, isHeld: boolean) =>
  expect.element(find(name)).toHaveAttribute('aria-pressed', `${isHeld}`);

/**
 * Names the method too, so that a hold or a fault set with it concerns the requests that switch,
 * not others to the same path.
 */
const switches = { path: urls.trigger, method: 'POST' };

// A 403 is a clear refusal, so the siren is still known to be off. A cut connection leaves open
// whether the recorder acted, hence "Unknown" and a more careful message.
test.each([
  { answer: { status: 403 }, message: 'Unable to perform action on Siren', states: 'Normal,Normal,Normal' },
  {
    answer: { fault: 'cut' },
    message: 'No answer about Siren. The action may have been carried out.',
    states: 'Normal,Unknown,Normal',
  },
] as const)('a trigger that answers $answer is not held, and the user is told', async (given) => {
  const { demo } = await openPage();
  await expect.poll(getStates).toEqual(['Normal', 'Normal', 'Normal']);
  await demo.answer(switches, given.answer);
  await find('Siren').click();
  await expect.poll(getMessage).toBe(given.message);
  await expectHeld('Siren', false);
  await expect.poll(() => getStates().join()).toBe(given.states);
});

test.each([
  { what: 'a pause', end: ({ phone }: Site) => phone.pause() },
  { what: 'the end of its recorder', end: () => ServerActions.disableServer(getDepot()) },
  {
    what: 'a list that lacks it',
    end: () => SoftTriggerActions.fetchSoftTriggersSuccess(getDepot(), []),
  },
])('a trigger is held through a new list, until $what ends that for good', async ({ end }) => {
  const site = await openPage();
  const { demo, phone } = site;
  // Held back, so that the state of sending lasts long enough to be seen.
  await demo.hold(switches);
  await find('Siren').click();
  await see('Alarm (Sending Action)');
  await demo.release(switches);
  await expect.poll(getStates).toEqual(['Normal', 'Alarm', 'Normal']);

  // Listens before the list is asked for, or its arrival could be missed.
  const listed = nextAction(SoftTriggerActions.fetchSoftTriggersSuccess);
  SoftTriggerActions.fetchSoftTriggers(getDepot());
  await listed;
  // Drops the POST of the tap from the record. What arrives after one polling interval is then the
  // single request that keeps the trigger held.
  await demo.forgetRequests();
  vi.advanceTimersByTime(KZWEB2.config.triggerPollingRate);
  await expect.poll(() => demo.requests(urls.trigger)).toHaveLength(1);
  await expectHeld('Siren', true);
  await expect.element(find('Siren')).toHaveAccessibleDescription(/ Alarm$/);

  end(site);
  await expect.poll(getMessage).toBe('Siren is no longer held on.');
  // Matters after the pause: a phone that comes back must not take up the hold again.
  phone.resume();
  vi.advanceTimersByTime(KZWEB2.config.triggerPollingRate);
  await calmDown();
  const requests = await demo.requests(urls.trigger);
  // Still the one POST from before the end, although another polling interval has passed.
  expect(requests.filter(({ method }) => method === 'POST')).toHaveLength(1);
});

// With its sessions ended and the log-in held back, the tap can't reach the recorder yet.
test('a tap that waits for a log-in says so, and the next one takes it back', async () => {
  const { demo } = await openPage({ serviceLogin: 'qdm' });
  await demo.endSessions();
  await demo.hold('auth.web');
  await find('Siren').click();
  await expect.element(page.getByText('(Sending Action)')).toBeVisible();
  // The button counts as pressed while the tap still waits, which makes the next tap a withdrawal.
  // After the log-in no switch may arrive at all.
  await expectHeld('Siren', true);
  await find('Siren').click();
  await expectHeld('Siren', false);
  await demo.release('auth.web');
  await calmDown();
  await expect.poll(getStates).toEqual(['Normal', 'Normal', 'Normal']);
  expect(await demo.triggerSwitches()).toEqual([]);
  expect(getMessage()).toBeUndefined();
});

test('whoever switches a trigger off as it goes off by itself does not switch it on', async () => {
  const { demo } = await openPage();
  await find('Siren').click();
  await expect.poll(getStates).toEqual(['Normal', 'Alarm', 'Normal']);
  await expect.element(find('Siren')).not.toHaveAttribute('aria-disabled');
  // The next POST is the one that renews the hold. Its refusal is how the trigger goes off by
  // itself here.
  await demo.answer(switches, { status: 403 });
  await demo.forgetRequests();
  // Must be in place before the clock moves, since that sets off the renewal.
  const isOver = nextAction(TapActions.endTap);
  vi.advanceTimersByTime(KZWEB2.config.triggerPollingRate);
  await isOver;
  // A plain DOM event reaches the button at once. The click of the locator waits until the button
  // is ready, and by then the row may be drawn anew.
  find('Siren')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }));
  await expect.poll(getMessage).toBe('Siren is no longer held on.');
  await expectHeld('Siren', false);
  // This one is the refused renewal, so the late click has sent nothing.
  expect(await demo.requests(urls.trigger)).toHaveLength(1);
});

test('a trigger stays in its place for a second tap, and goes where it belongs with the next choice', async () => {
  await openPage();
  const [lights, siren, gate] = ['Yard Lights', 'Siren', 'Open Main Gate'];
  const tap = async (name: string) => {
    vi.advanceTimersByTime(1); // what was used last comes first
    await find(name).click();
  };
  // Tapped in the order gate, siren, lights, so the recent list below shows them the other way
  // round.
  for (const name of [gate, siren, lights]) {
    await tap(name);
    await expectHeld(name, true);
  }
  UiStateActions.setListSelection({ id: 'soft-triggers-list', selected: ListTypes.recent });
  await expect.poll(getRows).toEqual([lights, siren, gate]);
  // The gate is now the trigger used last, yet it stays third: a tap alone doesn't sort the rows
  // again.
  await tap(gate);
  await expectHeld(gate, false);
  expect(getRows()).toEqual([lights, siren, gate]);

  // The gate is off by now, so the filter leaves the lights and the siren.
  await userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'ALARM');
  await expect.poll(getRows).toEqual([lights, siren]);
  // Switched off, the lights no longer match the filter but keep their row, now as "Normal".
  await tap(lights);
  await expect.poll(getStates).toEqual(['Normal', 'Alarm']);
  await userEvent.clear(page.getByLabelText('Filter', { exact: true }));
  // Clearing the filter is the next choice, so the order catches up: the lights were tapped last,
  // the gate before them, the siren earliest.
  await expect.poll(getRows).toEqual([lights, gate, siren]);
});

test('names are read to their end, and no row moves from under a finger while a trigger is switched', async () => {
  const { demo } = await openPage();
  const depot = getDepot();
  // The first name can wrap at its spaces. The second has a word of 56 letters, which has to be
  // broken to fit a width of 390 pixels.
  const names = ['Loading bay on the north side, roller gate 1 close', `${'Rolltor'.repeat(8)} auf`, 'Siren'];
  const triggers = names.map((name, index) => new KZWEB2.Trigger(depot, `${index + 1}`, name));
  SoftTriggerActions.fetchSoftTriggersSuccess(depot, triggers);
  await expect.poll(getRows).toEqual(names);
  await expect.poll(getStates).toEqual(['Normal', 'Normal', 'Normal']);
  // Content wider than its box means that a part of the name is out of sight.
  const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
  expect([...document.querySelectorAll('[data-row-name]')].filter(isCut)).toEqual([]);
  const findPlaces = () =>
    page
      .getByRole('listitem')
      .elements()
      .map((row) => {
        const { top, bottom } = row.getBoundingClientRect();
        return { top, bottom };
      });
  const places = findPlaces();
  // Compares the tops of rows two and three with the bottoms of rows one and two: the rows touch,
  // without gap or overlap.
  expect(places.slice(1).map(({ top }) => top)).toEqual(places.slice(0, -1).map(({ bottom }) => bottom));

  await demo.hold(switches);
  await find(names[0] ?? '').click();
  await see('Alarm (Sending Action)');
  // The text about sending has been added, but no edge of a row may have shifted.
  expect(findPlaces()).toEqual(places);
});

test('a recorder that is slow to tell which triggers are on is asked again only after its answer', async () => {
  const { demo } = await openPage();
  await demo.hold('status.web');
  const ask = vi.fn();
  // Counts how often the status is asked for, answered or not; the listener is removed when the
  // test ends.
  onTestFinished(appFlux.listenTo(ServerActions.fetchStatus, ask));
  // Moves the clock on by one interval at each call and gives the count so far, so polling it also
  // drives time forward.
  const letPollsPass = async () => {
    vi.advanceTimersByTime(UxConstants.interval.medium);
    await nextTurn();
    return ask.mock.calls.length;
  };
  // No trigger is on, so the filter empties the list. The status is asked for all the same, as the
  // end of the test shows.
  await userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'ALARM');
  await expect.poll(getRows).toEqual([]);
  // Two intervals must pass without a new request. The count has to be above 0 first, or a page
  // that hasn't begun to ask would pass for one that waits.
  const isAskedNoMore = async () => {
    const before = ask.mock.calls.length;
    return before > 0 && (await letPollsPass()) === before && (await letPollsPass()) === before;
  };
  await expect.poll(isAskedNoMore).toBe(true);
  const before = ask.mock.calls.length;
  // With the answer out, the intervals that follow must lead to new requests.
  await demo.release('status.web');
  await expect.poll(letPollsPass).toBeGreaterThan(before);
});
