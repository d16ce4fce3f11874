/*
 * Tries the table of soft triggers and its button in a browser page against demo systems, mainly
 * by ticking the siren's box and reading the last cell of its row. The dialog, the button and the
 * StateManager are made once and shared, so a test has to undo what it changes; `prepare`
 * registers the common clean-up. Requests can be held back, seized or given a chosen answer, which
 * makes the moments between a press and its answer visible. What was sent to the system is read
 * back as a list of "on" and "off".
 */
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { triggerIds } from '../../../../demo/site/depot/audioAndTriggers';
import type { Demo } from '../../../../test/browser/demo';
import { middleOf, mouse } from '../../../../test/browser/finger';
import * as KZWEB2 from '../../api-v2';
import { setLoginRenewal } from '../../api-v2/server/renewLogin';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { mode } from '../core/types';
import '../items/heldTriggers';
import { noteMarked } from '../items/markers';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { logIn } from '../systems/logIn';
import { logOut } from '../systems/logOut';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { SoftTriggersButton } from './SoftTriggersButton';
import { SoftTriggersDialog } from './SoftTriggersDialog';

const { urls } = KZWEB2;
/**
 * Naming the method keeps requests of other kinds to the same path out of what is held or
 * answered.
 */
const switching = { path: urls.trigger, method: 'POST' };

// They last as long as the page.
beforeAll(() => {
  KZWEB2.config.triggerPollingRate = 3_600_000; // no hold is renewed in the middle of a test, however long that takes
  new StateManager();
  const node = document.createElement('div');
  node.id = 'softTriggersDialog';
  node.className = 'pageDialog';
  const button = document.createElement('button');
  button.textContent = 'Soft Triggers';
  document.body.append(node, button);
  new SoftTriggersDialog({ node });
  new SoftTriggersButton({ softTriggers: button });
  // Published last, when the dialog and the button already exist.
  publish('modeChange', mode.live);
});

/** A loaded system, whose holds end with the test. */
async function prepare() {
  const { demo, first } = await startDemoSystems({});
  await loadSystem(first);
  // The siren is looked up among the triggers below, so they must have arrived by then.
  await expect.poll(() => first.triggers).not.toEqual([]);
  // A test that fails between `hold` and `release` never reaches its own `release`, so it is
  // repeated here, before the log-out.
  onTestFinished(async () => {
    publish('hideDialog', 'softTriggersDialog');
    await demo.release(switching);
    logOut(first);
  });
  const siren = first.triggers.find(({ id }) => `${id}` === `${triggerIds.siren}`);
  if (!siren) throw new Error('The depot has no siren.');
  return { demo, system: first, siren, sentStates: () => readSentStates(demo) };
}

/**
 * Gives the `state` field of each switching request in the order in which the demo lists them.
 */
const readSentStates = async (demo: Demo) =>
  (await demo.requests(urls.trigger))
    .filter(({ method }) => method === 'POST')
    .map(({ form }) => Object.fromEntries(form).state);

/**
 * Without `exact`, a button whose name merely contains these words would match as well.
 */
const openDialog = () => page.getByRole('button', { name: 'Soft Triggers', exact: true }).click();
const box = () => page.getByRole('checkbox', { name: 'Siren' });
/** What the row of the siren says of its state. */
const told = () => page.getByRole('row', { name: /Siren/ }).element().lastElementChild?.textContent;

test('a tick holds a trigger on, and its row tells what the system has reported', async () => {
  const { demo, siren, sentStates } = await prepare();
  await openDialog();
  await expect.poll(told).toBe('Normal');
  await demo.hold(switching);
  await box().click();
  // Read at once and without polling: the request is held, so the row has to tell of the sending
  // by itself, before any answer.
  expect(told()).toBe('(Sending Action)');
  expect(state.userActivatedTriggers).toEqual([siren]);
  await demo.release(switching);
  await expect.poll(told).toBe('Alarm');

  // A map switches also what the filter hides, and no box is clicked for that.
  await userEvent.fill(page.getByRole('searchbox').element(), 'lights');
  // The two are the row of headings and the one trigger that matches, so the siren has no row now.
  expect(page.getByRole('row').elements()).toHaveLength(2);
  // This button is never put into the page. `noteMarked` ties it to the siren, which is how the
  // message can stand for that trigger.
  const onMap = document.createElement('button');
  noteMarked(onMap, siren);
  publish('mapTriggerNodeChecked', onMap);
  // The filter is emptied because `told` needs the siren's row to be there.
  await userEvent.fill(page.getByRole('searchbox').element(), '');
  await expect.poll(told).toBe('Normal');
  expect(state.userActivatedTriggers).toEqual([]);
  const sent = await sentStates();
  // Only the first and the last request are compared, so the test doesn't depend on what was sent
  // between them.
  expect([sent[0], sent.at(-1)]).toEqual(['on', 'off']);
});

test('the table stays open while its only system gets a new session, but not once the user has logged out', async () => {
  const { system } = await prepare();
  await openDialog();
  await expect.poll(told).toBe('Normal');
  // A lost session is imitated by hand: the flag is cleared, then `serverLoaded` is published with
  // false. Loading the system again stands for the new session.
  system.loaded = false;
  publish('serverLoaded', system.server.id, false);
  await loadSystem(system);
  await expect.poll(told).toBe('Normal');
  logOut(system);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a state is told as soon as the system has accepted the switch, until it reports another one', async () => {
  const { demo, system, siren } = await prepare();
  await openDialog();
  await expect.poll(told).toBe('Normal');
  // While status requests are held, no report can come through, so the "Alarm" and "Normal" that
  // follow must stem from the accepted switches.
  await demo.hold(urls.status);
  await box().click();
  await expect.poll(told).toBe('Alarm');
  await box().click();
  await expect.poll(told).toBe('Normal');
  // The trigger is turned on at the system itself after the box has turned it off. Once the
  // reports are let through, they contradict the last switch, and the row has to follow them.
  await demo.setTrigger(system.server.id, siren.id, true);
  await demo.release(urls.status);
  await expect.poll(told).toBe('Alarm');
});

test('an answer that was on its way while a trigger was switched says nothing of it', async () => {
  const { demo, system } = await prepare();
  const countAnswered = async () =>
    (await demo.requests(urls.status)).filter(({ endedAt }) => endedAt !== undefined).length;
  await openDialog();
  await expect.poll(told).toBe('Normal');
  // If 5 requests have been answered, the test waits for a sixth that is still open, then clicks,
  // then waits until 7 are answered: the seized one and one that came after it.
  const before = await countAnswered();
  await demo.seizeOne(urls.status);
  publish('serverLoaded', system.server.id, true); // its items are asked for anew
  await expect.poll(async () => (await demo.requests(urls.status)).length).toBe(before + 1);
  await box().click();
  await expect.poll(told).toBe('Alarm');
  // Polling could miss a "Normal" that appears only briefly, so an observer notes what the row
  // says at each change.
  const shown: unknown[] = [];
  const observer = new MutationObserver(() => void shown.push(told()));
  const row = page.getByRole('row', { name: /Siren/ }).element();
  observer.observe(row, { subtree: true, childList: true, characterData: true });
  await demo.release(urls.status);
  await expect.poll(countAnswered).toBe(before + 2);
  observer.disconnect();
  expect(shown).not.toContain('Normal');
});

test('of all triggers, only the row of the one that has changed is drawn anew', async () => {
  const { demo, system, siren } = await prepare();
  await openDialog();
  await expect.poll(told).toBe('Normal');
  const readNames = vi.fn();
  // Drawing a row reads the trigger's name, so counting the reads shows which rows are drawn. The
  // setter that does nothing is there because assigning to a property with only a getter throws in
  // a module.
  for (const trigger of system.triggers) {
    const { name } = trigger;
    const get = () => {
      readNames(name);
      return name;
    };
    Object.defineProperty(trigger, 'name', { get, set: () => undefined, configurable: true });
  }
  // The siren changes first through a report of the system and then through a click, so both ways
  // are covered.
  await demo.setTrigger(system.server.id, siren.id, true);
  await expect.poll(told).toBe('Alarm');
  await box().click();
  await expect.poll(() => state.userActivatedTriggers).toEqual([siren]);
  // How often the name is read doesn't matter, only whose it is, hence the sets.
  expect(new Set(readNames.mock.calls.flat())).toEqual(new Set([siren.name]));
});

test('a click reaches the trigger that the pointer rests on, also when others are switched', async () => {
  const { siren } = await prepare();
  await openDialog();
  const stateHead = page.getByRole('button', { name: 'State', exact: true });
  await expect.poll(told).toBe('Normal');
  // Sorted by state, the siren would be due for another place whenever it is switched.
  await stateHead.click();
  // The place is measured once and the mouse pressed there each time. `box().click()` would look
  // for the box anew and find it even if it had moved.
  const { x, y } = middleOf(box().element());
  const clickThere = async () => {
    await mouse.move({ x, y });
    await mouse.down({ x, y });
    await mouse.up({ x, y });
  };
  await clickThere();
  await expect.poll(told).toBe('Alarm');
  await clickThere();
  await expect.poll(told).toBe('Normal');
  // The clicks go on, off and on again, so the siren must be held at the end. Had one of them hit
  // another row, the list would differ.
  await clickThere();
  await expect.poll(() => state.userActivatedTriggers).toEqual([siren]);
});

// The first answer is a clear refusal. With the second the connection yields nothing, so the alert
// has to leave open whether the system acted; the hold ends in both cases.
test.each([
  { answer: { status: 403 }, alert: 'Unable to perform action on Siren' },
  {
    answer: { fault: 'drop' },
    alert: 'No answer about Siren. The action may have been carried out.',
  },
] as const)(
  'after the answer $answer a trigger is held no longer, and the user is told',
  async ({ answer, alert }) => {
    const { demo } = await prepare();
    await openDialog();
    await demo.answer(switching, answer);
    await box().click();
    await expect.element(page.getByText(alert)).toBeVisible();
    await page.getByRole('button', { name: 'OK' }).click();
    await expect.element(box()).not.toBeChecked();
    expect(state.userActivatedTriggers).toEqual([]);
  },
);

test('a trigger that is refused because the log-in has ended is switched on after the next one', async () => {
  const { demo, siren, sentStates } = await prepare();
  await openDialog();
  // The renewal is replaced by one that reports success at once. It is set for the whole module,
  // so the clean-up puts in another that answers "holds".
  setLoginRenewal(async () => 'renewed');
  onTestFinished(() => setLoginRenewal(async () => 'holds'));
  // Only one request is refused, so the repeated one gets through. That is why "on" is sent twice
  // for a single click.
  await demo.answerOne(switching, { status: 403 });
  await box().click();
  await expect.poll(told).toBe('Alarm');
  expect(state.userActivatedTriggers).toEqual([siren]);
  expect(await sentStates()).toEqual(['on', 'on']);
});

test('a lost session ends the hold, and so does a log-out, whatever the state is said to be', async () => {
  const { system, siren, sentStates } = await prepare();
  publish('activateTrigger', siren);
  await expect.poll(sentStates).toEqual(['on']);
  system.loaded = false;
  publish('serverLoaded', system.server.id, false);
  await page.getByRole('button', { name: 'OK' }).click();
  // The hold ends here without an "off" being sent: the list at the end of the test has just the
  // one from the log-out.
  expect(state.userActivatedTriggers).toEqual([]);

  await loadSystem(system);
  publish('activateTrigger', siren);
  await expect.poll(async () => (await sentStates()).length).toBe(2);
  // The state is set to off by hand while the hold goes on. The log-out must send "off" all the
  // same, so it has to go by the hold and not by the state.
  siren.state = KZWEB2.triggerState.off;
  logOut(system);
  await expect.poll(sentStates).toEqual(['on', 'on', 'off']);
  expect(state.userActivatedTriggers).toEqual([]);
});

test('a hold goes on under a new log-in of its user, and ends with that of somebody else', async () => {
  const { demo, first: system } = await startDemoSystems({ recorders: ['northGate'] });
  const logInAs = (username: string, password: string) =>
    logIn(system, { by: 'password', username, password, isCorrectedInPlace: true });
  await logInAs('operator', 'pä ss&1');
  onTestFinished(() => logOut(system));
  await expect.poll(() => system.triggers).toHaveLength(1);
  const [opener] = system.triggers;
  if (!opener) throw new Error('The gate has no door opener.');
  // Records from here on, so that the log-ins below can be told apart by whether they log the
  // system out.
  const loggedOut = record('serverLoggedOut');
  publish('activateTrigger', opener);
  await expect.poll(() => readSentStates(demo)).toEqual(['on']);

  // A failed log-in as somebody else must leave the hold alone. The next one succeeds with a
  // capital letter in the name, which still counts as the same user.
  await logInAs('admin', 'mistyped');
  await logInAs('Operator', 'pä ss&1');
  expect(state.userActivatedTriggers).toEqual([opener]);
  expect(loggedOut).toEqual([]);

  // Now another user really gets in: the hold ends, "off" is sent, and the system is logged out
  // once before it is loaded for "admin".
  await logInAs('admin', 'gate');
  expect(state.userActivatedTriggers).toEqual([]);
  await expect.poll(() => readSentStates(demo)).toEqual(['on', 'off']);
  expect(loggedOut).toHaveLength(1);
  expect([system.loaded, system.server.username]).toEqual([true, 'admin']);
});

// Runs once for each value of `mode`, live mode included.
test.each(Object.values(mode))(
  'in $0 mode, whoever holds a trigger on sees which one, and can end it',
  async (shown) => {
    const { sentStates } = await prepare();
    // The mode is shared by the whole page, so it is set back for the tests that follow.
    onTestFinished(() => publish('modeChange', mode.live));
    const button = page.getByRole('button', { name: 'Soft Triggers', exact: true });
    await openDialog();
    await box().click();
    await button.click();
    publish('modeChange', shown);
    await expect.element(button).toHaveAccessibleDescription('Held on: Siren');
    await button.click();
    await expect.poll(told).toBe('Alarm');
    await box().click();
    // With nothing held, the description falls back to the plain words of the button.
    await expect.element(button).toHaveAccessibleDescription('Soft Triggers');
    await expect.poll(sentStates).toEqual(['on', 'off']);
  },
);

test('names are read to their end, however long their words are, and no row lies over the next', async () => {
  const { system } = await prepare();
  // The defaults are evaluated only if a trigger is missing, and then fail the test at once.
  const [first = expect.fail(), second = expect.fail()] = system.triggers;
  first.name = 'Loading bay on the north side, roller gate 1 close';
  // Nine letters repeated 12 times make a word of 108 without a place to break, far too long for a
  // dialog set to 300 by 300.
  second.name = `${'Hallentor'.repeat(12)} auf`;
  publish('changeTriggerDialogSize', 300, 300);
  await openDialog();
  await expect.poll(() => page.getByRole('row').elements()).toHaveLength(system.triggers.length + 1);
  const names = [...document.querySelectorAll('#softTriggersTable td.name')];
  // Content that is larger than its cell in either direction counts as cut.
  const isCut = ({ scrollWidth, clientWidth, scrollHeight, clientHeight }: Element) =>
    scrollWidth > clientWidth || scrollHeight > clientHeight;
  expect(names.filter(isCut)).toEqual([]);
  const places = names.map((name) => name.getBoundingClientRect());
  // Compares the top of each name from the second on with the bottom of the one before it. Equal
  // values mean that the cells neither overlap nor leave a gap.
  expect(places.slice(1).map(({ top }) => top)).toEqual(places.slice(0, -1).map(({ bottom }) => bottom));
});

test('the dialog returns in its last size, as far as that is of use', async () => {
  await prepare();
  const dialog = page.getByRole('dialog', { name: 'Soft Triggers' });
  const sizes = record('triggerDialogSizeChange');
  // The height comes first in this message, then the width. A height of 20 is raised to 120 while
  // the width of 400 is kept, and the corrected size is what gets reported.
  publish('changeTriggerDialogSize', 20, 400);
  await openDialog();
  await expect.element(dialog).toHaveStyle({ width: '400px', height: '120px' });
  expect(sizes).toEqual([['triggerDialogSizeChange', 120, 400]]);
});
