/*
 * Drives the users page in a browser against a demo recorder and checks both what the form shows
 * and what reaches the recorder. Tests work from two sides: locators act as the user, while calls
 * on `server` change the same recorder behind the page's back, as another administrator would. The
 * demo's held, refused or incomplete answers stage the moments between two steps of an order, so
 * they have to be set before the click or release that leads to the request. A published
 * `serverLoaded` then makes the page read again. What was sent is judged by the demo's log of
 * requests and changes, mostly by polling, because the page goes on by itself after a click.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import type { DemoOptions } from '../../../../../demo/steering';
import { resultsOf } from '../../../../../test/browser/answerOf';
import type { Demo } from '../../../../../test/browser/demo';
import { stopAging, stopTimers } from '../../../../../test/browser/stopTimers';
import { type Server, User, type UserGroup } from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import { publish } from '../../core/bus';
import { loadSystem } from '../../systems/loadSystem';
import { logIn } from '../../systems/logIn';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';
import { changePrivileges, editGroup } from './editGroup';
import { areas, valuesOf } from './privileges';

// The instance isn't kept; it is created for what its constructor sets up, before a test runs.
new StateManager();

const { mainGate, carPark, workshop } = cameraIds;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
const alert = page.getByRole('alertdialog');
/**
 * The search stays inside the "Permissions" tree and takes exact names, so a camera can't be
 * mistaken for a privilege or for a longer name that contains it.
 */
const rowOf = (camera: string) =>
  page.getByRole('tree', { name: 'Permissions' }).getByRole('treeitem', { name: camera, exact: true });
/**
 * The wait comes first because `element()` throws at once if nothing matches, and rows appear only
 * when the lists have come. The click then goes to the tick area inside the row, since a click
 * elsewhere on a camera's row isn't the same as ticking it.
 */
const tick = async (row: Locator) => {
  await expect.element(row).toBeVisible();
  row.element().querySelector<HTMLElement>('.tickArea')?.click();
};
const clickBox = (camera: string) => tick(rowOf(camera));

/** A new account with a group of its own, which may not see "Main Gate". */
async function fillNightwatch(username = 'nightwatch', group = 'Night') {
  await button('New').click();
  await field('Username').fill(username);
  await field('Password').fill('lantern');
  await field('Confirm password').fill('lantern');
  await fillNightGroup(group);
}

/**
 * In a new group the cameras start out ticked, so this one click takes "Main Gate" away and leaves
 * "Workshop" given. Tests rely on both.
 */
async function fillNightGroup(name = 'Night') {
  // Choosing has to come before the name and the tick: `GroupEditor` starts with fresh edits at
  // every choice, so whatever was filled in earlier would be lost.
  await page.getByRole('combobox', { name: 'User group' }).selectOptions('New User Group...');
  await field('Group name').fill(name);
  await tick(rowOf('Main Gate'));
}

/**
 * Counts requests that were sent, whether or not the recorder accepted them. Changes to a group
 * travel in the PUT of an account, so they count here too, while an added account is a POST and
 * doesn't.
 */
const countUpdates = async (demo: Demo) =>
  (await demo.requests(urls.users)).filter(({ method }) => method === 'PUT').length;

/** Waits until the page has read what has come of the last change. */
const waitForReading = (demo: Demo) =>
  expect
    .poll(async () => {
      const requests = await demo.requests();
      // Reads from before the change prove nothing, so the search begins after it: with GET, PUT,
      // GET, GET in the log the index is 1 and the last two count. If the log has no change, the
      // index is -1 and `slice(0)` takes the whole log, which is what `readAgain` relies on after
      // it has emptied the log.
      const changedAt = requests.findLastIndex(({ method, path }) => method !== 'GET' && path === urls.users);
      const answered = requests.slice(changedAt + 1).filter(({ endedAt }) => endedAt !== undefined);
      // Both lists must have been answered, as the page puts accounts and groups together from two
      // separate reads.
      return [urls.users, urls.userGroups].every((read) => answered.some(({ path }) => path === read));
    })
    .toBe(true);

/**
 * Asks the recorder itself and not the page. `items` belongs to `group`, so a caller that sets
 * `items.cameras` and then passes `group` to an update sends the new cameras. A group that isn't
 * listed throws, which `expect.poll` takes as a reason to try again.
 */
async function findGroup(server: Server, name: string) {
  const [groups] = await resultsOf<[UserGroup[]]>((callback) => server.getUserGroups(callback));
  const group = groups.find((listed) => listed.name === name);
  if (!group?.customGroupPermissions) throw new Error(`There is no group ${name}.`);
  return { group, items: group.customGroupPermissions };
}

/** The page with the account "ines", whose group "Gatekeepers" has the cameras "Main Gate" and "Car Park West". */
async function openInes(options: DemoOptions = {}) {
  // `options` is spread last, so a test can also replace the recorders.
  const { demo, first } = await startDemoSystems({ recorders: ['depot'], ...options });
  await loadSystem(first);
  const shown = await openPage('pageUsers', first);
  await page.getByRole('row', { name: 'ines' }).click();
  const { server } = first;
  return {
    demo,
    server,
    shown,
    camerasOfGroup: async () => (await findGroup(server, 'Gatekeepers')).items.cameras,
    /** What another administrator does, who has the page open as well. */
    async giveCameras(cameras: readonly number[]) {
      const { group, items } = await findGroup(server, 'Gatekeepers');
      items.cameras = cameras;
      const [users] = await resultsOf<[User[]]>((callback) => server.getUsers(callback));
      // A group is written along with one of its accounts. "piet" is in "Gatekeepers" as well, so
      // the group changes while "ines", who is open on the page, isn't touched.
      await resultsOf((callback) =>
        users.find(({ username }) => username === 'piet')?.update(callback, group),
      );
    },
  };
}

/** Answers after which nobody may write what isn't known, and what the user is told then. */
const unread = [
  { answer: { status: 500 }, text: 'The users could not be loaded.' },
  { answer: { lists: 'empty' } as const, text: 'The system does not list this entry at the moment.' },
];

// The edit is one tick, not a list of cameras. That is why it can be laid over whatever the
// recorder holds at the time of saving.
test('what somebody else changes of a group stays, also when this page learns of it only as it saves', async () => {
  const { demo, camerasOfGroup, giveCameras } = await openInes();
  await clickBox('Workshop');
  await button('Apply').click();
  // This falls between the question and its answer, so the page still shows "Main Gate" as given.
  // Saving must join the newly held [carPark] with the tick for "Workshop"; sending the cameras as
  // shown would give "Main Gate" back.
  await giveCameras([carPark]);
  await button('Yes').click();
  await expect.poll(camerasOfGroup).toEqual([carPark, workshop]);
  await expect.element(rowOf('Main Gate')).toHaveAttribute('aria-checked', 'false');

  // Without knowing what the recorder holds, nothing is sent.
  await clickBox('Workshop');
  // Two lists with two kinds of answer make four rounds. In every one the page has to read before
  // it writes, give up with the right message, and keep "Workshop" unticked as an edit that is
  // still to be saved.
  for (const path of [urls.userGroups, urls.users]) {
    for (const { answer, text } of unread) {
      await demo.answer(path, answer);
      await button('Apply').click();
      await button('Yes').click();
      await expect.element(alert).toHaveTextContent(text);
      await button('OK').click();
      await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'false');
    }
    // Without an answer to give, the call ends the staged one, so the next round meets only its
    // own.
    await demo.answer(path);
  }
  expect(await camerasOfGroup()).toEqual([carPark, workshop]);
  // The edit left over from the rounds takes "Workshop" away. Applied to [mainGate, workshop] it
  // leaves [mainGate], so it has survived four failures and a change by somebody else.
  await giveCameras([mainGate, workshop]);
  await button('Apply').click();
  await button('Yes').click();
  await expect.poll(camerasOfGroup).toEqual([mainGate]);
});

test('a privilege that only newer clients know stays with a group whose member gets a new password', async () => {
  const { demo, server, giveCameras } = await openInes();
  const findLast = async () => (await demo.requests(urls.users)).findLast(({ method }) => method === 'PUT');
  const privileges = async () => Number(new Map((await findLast())?.form).get('grpUserPermission'));
  // The cameras don't matter here. The call puts a complete PUT into the log, whose form serves as
  // the template for the request below.
  await giveCameras([carPark]);
  // 2 ** 24 is 16,777,216. It is added to the value the group has already, so the other privileges
  // stay as they are.
  const newer = 2 ** 24 + (await privileges());
  const body = new URLSearchParams((await findLast())?.form);
  body.set('grpUserPermission', `${newer}`);
  // Sent with a plain `fetch`, as the form carries a value that the page's own classes offer no
  // way to set.
  await fetch(`${demo.url}${urls.users}`, { method: 'PUT', body });
  await expect
    .poll(async () => (await findGroup(server, 'Gatekeepers')).group.furtherPermissions.user)
    .toBe(2 ** 24);

  await field('Password').fill('lantern');
  await field('Confirm password').fill('lantern');
  await button('Apply').click();
  // This wait is what gives the next line its meaning. The last PUT until now is the one sent by
  // `fetch`, which holds `newer` anyway; only the request with the new password shows what the
  // page itself sends.
  await expect.poll(async () => new Map((await findLast())?.form).get('password')).toBe('lantern');
  expect(await privileges()).toBe(newer);
});

test('an account outlives a restart of its recorder, and one that is really gone is not made anew without the user', async () => {
  const { demo, server } = await openInes();
  const listing = { path: urls.users, method: 'GET' };
  await field('Username').fill('ines v.');
  // Only the GET is changed, so a PUT would still succeed. That none is sent shows below, where
  // the log holds exactly one change, the one from the second "Apply".
  await demo.answer(listing, { lists: 'half' });
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('The system does not list this entry at the moment.');
  await button('OK').click();
  await demo.answer(listing);
  await button('Apply').click();
  await expect.poll(() => demo.changes()).toMatchObject([{ id: 'ines', fields: { name: 'ines v.' } }]);
  await expect.element(page.getByRole('heading', { name: 'ines v.' })).toBeVisible();

  await field('Username').fill('ines w.');
  // From here on the timers move only when the test moves them. The poll below advances them by a
  // second at each look, so nobody has to sit through the time the page takes before it accepts
  // that an account is gone.
  stopTimers();
  const [users] = await resultsOf<[User[]]>((callback) => server.getUsers(callback));
  await resultsOf((callback) => users.find(({ username }) => username === 'ines v.')?.deleteUser(callback));
  publish('serverLoaded', server.id, true); // all is read again
  await expect
    .poll(() => {
      vi.advanceTimersByTime(1000);
      return alert.query()?.textContent;
    })
    .toContain('This account no longer exists.');
  await button('OK').click();
  await expect.element(field('Username')).toHaveValue('ines w.');
  await expect.element(button('Apply')).toBeDisabled(); // it would have no password
  // The two are the renaming to "ines v." and the deletion. A third would mean that the page had
  // made the account again by itself.
  expect(await demo.changes()).toHaveLength(2);
});

test('what the recorder has confirmed stays as it is while older lists come, and nobody is said to have undone it', async () => {
  const { demo, server } = await openInes({ storingTime: 60_000 });
  stopAging(); // else several old lists in a row would be believed
  // The order matters: the log is emptied before the reading is set off. Otherwise
  // `waitForReading` could be content with older reads, or the new ones could be wiped from the
  // log and never be found.
  const readAgain = async () => {
    await demo.forgetRequests();
    publish('serverLoaded', server.id, true);
    await waitForReading(demo);
  };
  await field('Username').fill('ines v.');
  await field('Group name').fill('Gate B');
  // No "Yes" follows, because a new name for the group doesn't change what its other accounts may
  // do.
  await button('Apply').click();
  await expect.element(page.getByRole('heading', { name: 'ines v.' })).toBeVisible();
  await readAgain();
  await expect.element(page.getByRole('row', { name: 'ines v.' })).toHaveTextContent('Gate B');
  // "piet" wasn't edited, but shares the group, so its new name has to show in that row too and
  // must outlast the older list.
  await expect.element(page.getByRole('row', { name: 'piet' })).toHaveTextContent('Gate B');
  await expect.element(field('Group name')).toHaveValue('Gate B');

  await page.getByRole('combobox', { name: 'User group' }).selectOptions('Administrators');
  await button('Apply').click();
  await expect.element(page.getByRole('row', { name: 'ines v.' })).toHaveTextContent('Administrators');
  await page.getByRole('row', { name: 'piet' }).click();
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(page.getByRole('heading', { name: 'User', exact: true })).toBeVisible();
  await readAgain();
  await expect.element(page.getByRole('row', { name: 'ines v.' })).toHaveTextContent('Administrators');
  await expect.element(page.getByRole('row', { name: 'piet' })).not.toBeInTheDocument();
  // The older lists still contradict the move and the deletion. An alert here would mean that the
  // page took them for somebody else's work.
  await expect.element(alert).not.toBeInTheDocument();
});

test('a change is sent although the user leaves the page while the recorder is slow', async () => {
  const { demo, shown } = await openInes();
  await field('Username').fill('ines v.');
  await demo.hold(urls.users);
  await button('Apply').click();
  // `dispatchEvent` returns false if a listener has called `preventDefault`, which is how a page
  // has the browser ask before leaving. The negation makes that true.
  const isAskedToStay = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(isAskedToStay()).toBe(true);
  shown.hide();
  await demo.release(urls.users);
  await expect.poll(() => demo.changes()).toMatchObject([{ id: 'ines', fields: { name: 'ines v.' } }]);
  // Polled, as hiding may have to wait for the order that is still under way. Once it is over
  // there is no reason left to keep the user, so the next line expects no question.
  await expect.poll(() => shown.isShown).toBe(false);
  expect(isAskedToStay()).toBe(false);
  shown.show();
  await expect.element(page.getByRole('heading', { name: 'ines v.' })).toBeVisible();
  await expect.element(button('Apply')).toBeDisabled();
});

/**
 * Each of these names a method as well as a path, so that adding can fail, for instance, while the
 * same address still answers reads.
 */
const adding = { path: urls.users, method: 'POST' };
const changing = { path: urls.users, method: 'PUT' };
const reading = { path: urls.users, method: 'GET' };
const readingGroups = { path: urls.userGroups, method: 'GET' };
/**
 * Here the recorder does answer, and says no. A status of 500 differs from that: it leaves open
 * what has become of the request.
 */
const refusal = { body: { success: false, errorText: 'Busy' } };

test('an account and a group that somebody else makes are not taken for those that were refused here', async () => {
  const { demo, server } = await openInes();
  await fillNightwatch(' nightwatch '); // as it was pasted
  await demo.answerOne(adding, refusal);
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('Busy');
  await button('OK').click();
  // The refused POST counts as the last change in the log, so this waits for the reads that follow
  // it. The page has then seen that the recorder has neither the account nor the group.
  await waitForReading(demo);

  const { group } = await findGroup(server, 'Gatekeepers');
  // What was read of "Gatekeepers" is reused as the other administrator's new group, which happens
  // to have the name that was refused here.
  Object.assign(group, { name: 'Night', guid: '' });
  const other = new User(server, 'nightwatch', 'Night');
  await resultsOf((callback) => server.addUser(callback, group, other, 'moon'));
  publish('serverLoaded', server.id, true); // all is read again
  await expect.element(page.getByRole('row', { name: 'nightwatch' })).toBeVisible();
  // The typed name still has spaces around it, yet it has to collide with "nightwatch", so names
  // are compared without them.
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('This Tandrel username already exists.');
  await button('OK').click();
  await field('Username').fill('second watch');
  await button('Apply').click();
  // `#followOrder` takes over a listed group of the ordered name unless the order was refused. It
  // was refused here, so the choice is still a new group and "Night" counts as taken.
  await expect.element(alert).toHaveTextContent('This user group already exists.');
  await button('OK').click();
  // Adding an account with a new group is logged as two changes. These are the other
  // administrator's, so nothing from this page has got through.
  expect(await demo.changes()).toHaveLength(2);
});

test('an account that could not be deleted outlives a restart of its recorder, with what is typed', async () => {
  const { demo, server } = await openInes();
  await demo.answerOne({ path: urls.users, method: 'DELETE' }, refusal);
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(alert).toHaveTextContent('Busy');
  await button('OK').click();
  await waitForReading(demo);

  await field('Username').fill('ines v.');
  await demo.answer(reading, { lists: 'half' });
  // Emptied before the reading is set off, so that the wait below can't be met by reads from
  // before the restart.
  await demo.forgetRequests();
  publish('serverLoaded', server.id, true); // all is read again
  await waitForReading(demo);
  await button('Apply').click();
  // The message is the one for an entry that isn't listed at the moment, not the one for an
  // account that is gone. A deletion that was refused mustn't make a gap in the list look like its
  // success.
  await expect.element(alert).toHaveTextContent('The system does not list this entry at the moment.');
  await button('OK').click();
  await expect.element(field('Username')).toHaveValue('ines v.');
});

test.each([
  { what: 'is refused', request: changing, answer: refusal },
  { what: 'has no answer', request: changing, answer: { status: 500 } },
  { what: 'finds no accounts', request: reading, answer: { status: 500 } },
])('a new account gets what was ticked of its group, also when the second step $what', async (failure) => {
  const { demo, server } = await openInes();
  const camerasOfNight = async () => (await findGroup(server, 'Night')).items.cameras;
  await fillNightwatch();
  await button('Apply').click();
  // The first step adds the account and the group, which makes two changes. What was ticked
  // follows in a second step, a PUT, and the test slips in between the two.
  await expect.poll(() => demo.changes()).toHaveLength(2);

  // Until the recorder has all of it, it holds less than was ticked, and the form stays as it is.
  await demo.hold(reading);
  // The group can still be read here, since the hold is on the list of accounts. For the same
  // reason the account below is built by hand and not looked up.
  const { group, items } = await findGroup(server, 'Night');
  items.cameras = [carPark];
  await resultsOf((callback) => new User(server, 'nightwatch', 'Night').update(callback, group));
  await expect.element(field('Username')).toHaveValue('nightwatch');
  // An `inert` ancestor takes the form out of reach, so nothing can be typed between the two
  // steps.
  expect(field('Username').element().closest('[inert]')).not.toBeNull();
  // Set before the release, so that the page runs into the failure as soon as it goes on.
  await demo.answer(failure.request, failure.answer);
  await demo.release(reading); // which also ends the order, where it is about the same requests
  await demo.answer(failure.request, failure.answer);

  await expect.element(alert).toHaveTextContent('Error updating user account.');
  await button('OK').click();
  await demo.release(failure.request);
  await expect.element(page.getByRole('heading', { name: 'nightwatch' })).toBeVisible();
  // "Workshop" was never clicked: it was ticked because the group was new. The recorder now has
  // the group with [carPark] alone, so that tick has to count as an edit, or it would be lost.
  // `#followOrder` sees to this with `wholeEdits` when the group becomes a known one.
  await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'true');
  expect(await camerasOfNight()).toEqual([carPark]);
  await button('Apply').click();
  await expect.poll(camerasOfNight).not.toContain(mainGate);
  // [carPark] lacks "Main Gate" as well, so it is "Workshop" that shows the arrival of the update.
  await expect.poll(camerasOfNight).toContain(workshop);
  // Still one account and one group: the second "Apply" has changed what the first one made.
  expect((await demo.changes()).filter(({ done }) => done === 'added')).toHaveLength(2);
  await expect.element(button('Apply')).toBeDisabled();
});

test('a new group that the recorder does not list yet is not made a second time', async () => {
  const { demo, server } = await openInes();
  await fillNightwatch();
  await demo.hold(adding);
  await button('Apply').click();
  const methods = async () => (await demo.requests(adding.path)).map(({ method }) => method);
  // The lists may only be cut short once the POST is on its way. The group is then added, but the
  // read that follows doesn't show it.
  await expect.poll(methods).toContain('POST');
  await demo.answer(readingGroups, { lists: 'half' });
  await demo.release(adding);
  await expect.element(alert).toHaveTextContent('Error updating user account.');
  // Without having seen the group, the page can't tell what it would overwrite, so it sends no
  // second step.
  expect(await countUpdates(demo)).toBe(0);
  await demo.answer(readingGroups);
  await button('OK').click();
  await button('Apply').click();
  // The choice still carries its order, so when "Night" is listed it becomes a known group.
  // "Apply" therefore sends a PUT and not another POST.
  await expect.poll(() => countUpdates(demo)).toBe(1);
  expect((await findGroup(server, 'Night')).items.cameras).not.toContain(mainGate);
});

test('a new account can rename and change a group that others have', async () => {
  const { demo, server } = await openInes();
  await fillNightwatch();
  // Choosing another group drops the edits made for "Night", among them the click that took "Main
  // Gate" away. That is why the result below is the two cameras the group had plus "Workshop", and
  // not [carPark, workshop].
  await page.getByRole('combobox', { name: 'User group' }).selectOptions('Gatekeepers');
  await field('Group name').fill('Night');
  await clickBox('Workshop');
  await button('Apply').click();
  await button('Yes').click();
  await expect.element(page.getByRole('heading', { name: 'User', exact: true })).toBeVisible();
  await expect.element(alert).not.toBeInTheDocument();
  expect(await countUpdates(demo)).toBe(1);
  expect((await findGroup(server, 'Night')).items.cameras).toEqual([mainGate, carPark, workshop]);
});

// `mainGate` is the expected `aria-checked` of that row, and is renamed where it is unpacked so
// that it doesn't hide the camera's id. A new group lacks the camera, while a renamed one keeps
// what it had, hence "true" in the last case.
test.each([
  { what: 'added', method: 'POST', fill: fillNightwatch, mainGate: 'false' },
  {
    what: 'moved to a new group',
    method: 'PUT',
    async fill() {
      await page.getByRole('row', { name: 'piet' }).click();
      await field('Username').fill('nightwatch');
      await fillNightGroup();
    },
    mainGate: 'false',
  },
  {
    what: 'renamed along with its group',
    method: 'PUT',
    async fill() {
      await page.getByRole('row', { name: 'piet' }).click();
      await field('Username').fill('nightwatch');
      await field('Group name').fill('Night');
    },
    mainGate: 'true',
  },
])(
  'an account that was $what is known again although the answer was lost',
  async ({ method, fill, mainGate: isTicked }) => {
    const { demo } = await openInes();
    await fill();
    // The recorder does the work and the connection breaks before it can say so. The page can
    // learn the outcome only by reading, and has to find the account under its new name.
    await demo.answerOne({ path: urls.users, method }, { fault: 'cut', isCarriedOut: true });
    await button('Apply').click();
    await button('OK').click();
    await expect.element(page.getByRole('heading', { name: 'nightwatch' })).toBeVisible();
    await expect.element(page.getByRole('combobox', { name: 'User group' })).toHaveDisplayValue('Night');
    await expect.element(rowOf('Main Gate')).toHaveAttribute('aria-checked', isTicked);

    await field('Username').fill('day watch');
    await button('Apply').click();
    await expect.element(page.getByRole('heading', { name: 'day watch' })).toBeVisible();
    // The first two changes come from the request whose answer was lost. The third has the id
    // "nightwatch", which shows that the page has gone on with the name the recorder has had since
    // then.
    const [, , renamed] = await demo.changes();
    expect(renamed).toMatchObject({ id: 'nightwatch', done: 'changed', fields: { name: 'day watch' } });
  },
);

test('whoever leaves between two steps has both carried out, and hears of it where that is impossible', async () => {
  const { demo, shown } = await openInes();
  await fillNightwatch();
  await button('Apply').click();
  // Hidden between the steps, the page still has to send the second one, or the group would stay
  // without what was ticked.
  shown.hide();
  await expect.poll(() => countUpdates(demo)).toBe(1);
  await expect.poll(() => shown.isShown).toBe(false);
  shown.show();
  await expect.element(field('Username')).toHaveValue('');

  await fillNightwatch('second watch', 'Late');
  await button('Apply').click();
  await expect.poll(() => demo.changes()).toHaveLength(4);
  // `end` is final where `hide` isn't: the second step can no longer be sent, so the user has to
  // be told. The count below stays at 1, the update of the first account.
  shown.end();
  await expect.element(alert).toHaveTextContent('Error updating user account.');
  await button('OK').click();
  expect(await countUpdates(demo)).toBe(1);
});

test('a hidden page keeps what was typed and ticked of a new account, and asks for its password once more', async () => {
  const { shown, giveCameras } = await openInes();
  await fillNightwatch();
  shown.hide();
  // The page can't be looked at meanwhile, but the recorder changes. What was typed for a new
  // account has to outlast the reading that follows when it is shown again.
  await giveCameras([carPark]);
  shown.show();
  await expect.element(field('Username')).toHaveValue('nightwatch');
  await expect.element(field('Group name')).toHaveValue('Night');
  await expect.element(rowOf('Main Gate')).toHaveAttribute('aria-checked', 'false');
  await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'true');
  for (const name of ['Password', 'Confirm password']) {
    await expect.element(field(name)).toHaveValue('');
    await expect.element(field(name)).toHaveAttribute('placeholder', '');
  }
  // An account can't be added without a password, and hiding has emptied both fields.
  await expect.element(button('Apply')).toBeDisabled();
});

test('a hidden page takes back what it asks, and is brought up to date below the edits', async () => {
  const { shown, giveCameras } = await openInes();
  await clickBox('Workshop');
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('This will change permissions');
  shown.hide();
  await expect.element(alert).not.toBeInTheDocument();
  await giveCameras([carPark]);
  shown.show();
  // The recorder now holds [carPark], so "Main Gate" goes, although the user didn't touch it.
  // "Workshop" stays ticked because that is the user's own edit.
  await expect.element(rowOf('Main Gate')).toHaveAttribute('aria-checked', 'false');
  await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'true');
  await expect.element(button('Apply')).toBeEnabled();
});

test('a new password that a hidden page has dropped has to be typed again, and the ticks can be saved without it', async () => {
  const { shown, camerasOfGroup } = await openInes();
  for (const name of ['Password', 'Confirm password']) await field(name).fill('lantern');
  await clickBox('Workshop');
  shown.hide();
  shown.show();
  const notice = page.getByText('Please type it again.');
  await expect.element(notice).toBeVisible();
  // A second edit draws the form again, and the notice mustn't vanish with that. It also takes
  // "Main Gate" away, so [mainGate, carPark] becomes [carPark, workshop] on saving.
  await clickBox('Main Gate');
  await expect.element(notice).toBeVisible();
  await button('Apply').click();
  await button('Yes').click();
  await expect.poll(camerasOfGroup).toEqual([carPark, workshop]);
  await expect.element(notice).not.toBeInTheDocument();
});

const reads = { accounts: reading, groups: { path: urls.userGroups, method: 'GET' } };

test.each([
  { late: 'accounts', first: () => page.getByRole('combobox', { name: 'User group' }) },
  { late: 'groups', first: () => page.getByRole('row', { name: 'ines' }) },
] as const)(
  'an account stays in a group that somebody else renames, also while the list of $late is late',
  async ({ late, first }) => {
    const { demo, server } = await openInes();
    await clickBox('Workshop');
    const { group } = await findGroup(server, 'Gatekeepers');
    const [users] = await resultsOf<[User[]]>((callback) => server.getUsers(callback));
    // The hold comes after the test's own reads of groups and accounts, which it would otherwise
    // stop as well.
    await demo.hold(reads[late]);
    // The group keeps its `guid`, and by that `nameIn` finds it again under another name. The
    // edits stay, since the choice is followed and not made anew.
    group.name = 'Gate B';
    await resultsOf((callback) => users.find(({ username }) => username === 'piet')?.update(callback, group));
    publish('serverLoaded', server.id, true); // all is read again
    // `first` is the place that shows the list that isn't late: the accounts name the group in the
    // row of "ines", the groups name it in the select box. Only after this is the other list let
    // through.
    await expect.element(first()).toHaveTextContent('Gate B');
    await demo.release(reads[late]);
    await expect.element(page.getByRole('row', { name: 'ines' })).toHaveTextContent('Gate B');
    await expect.element(field('Group name')).toHaveValue('Gate B');
    await expect.element(alert).not.toBeInTheDocument();
    await button('Apply').click();
    await button('Yes').click();
    await expect
      .poll(async () => (await findGroup(server, 'Gate B')).items.cameras)
      .toEqual([mainGate, carPark, workshop]);
  },
);

test('an account that is listed again after it seemed to be gone is edited again, with what was typed and ticked', async () => {
  const { demo, server } = await openInes();
  await clickBox('Workshop');
  await field('Username').fill('ines v.');
  stopTimers();
  await demo.answer(reading, { lists: 'half' });
  publish('serverLoaded', server.id, true); // all is read again
  // Each look moves the stopped timers on by a second before it reads, so whatever the page does
  // after a delay gets its turn.
  const pass = (read: () => unknown) =>
    expect.poll(() => {
      vi.advanceTimersByTime(1000);
      return read();
    });
  await pass(() => alert.query()?.textContent).toContain('This account no longer exists.');
  await demo.answer(reading);
  await pass(() => page.getByRole('heading', { name: 'ines' }).query()).not.toBeNull();
  // Nobody has pressed "OK": the message has to go by itself once it is no longer true.
  await expect.element(alert).not.toBeInTheDocument();
  // When a focused element is removed, the browser falls back to `body`, and the keyboard would
  // have to start from the top of the page.
  expect(document.activeElement).not.toBe(document.body);
  await expect.element(field('Username')).toHaveValue('ines v.');
  await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'true');
  await expect.element(button('Apply')).toBeEnabled();
});

test('the keyboard goes on where a change has left it: at what had it, at the account, or at "New"', async () => {
  const { demo } = await openInes();
  // The name isn't exact, so the same locator still finds the row after the account has become
  // "ines v." and "ines w.".
  const ines = page.getByRole('row', { name: 'ines' });
  await field('Username').fill('ines v.');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('heading', { name: 'ines v.' })).toBeVisible();
  await expect.element(field('Username')).toHaveFocus();

  await field('Username').fill('ines w.');
  await button('Apply').click();
  await expect.element(page.getByRole('heading', { name: 'ines w.' })).toBeVisible();
  // "Apply" had the focus but is of no use after saving, so the focus goes to the row of the
  // account.
  await expect.element(ines).toHaveFocus();

  await button('New').click();
  await button('Cancel').click();
  await expect.element(button('New')).toHaveFocus();

  await ines.click();
  await button('Delete').click();
  // The path alone is held, without a method, so this also stops the DELETE.
  await demo.hold(changing.path);
  await button('Yes').click();
  const elsewhere = document.body.appendChild(document.createElement('button'));
  onTestFinished(() => elsewhere.remove());
  // The user moves on while the recorder is slow. When the deletion is through, the page mustn't
  // pull the focus away from there.
  elsewhere.focus();
  await demo.release(changing.path);
  await expect.element(page.getByRole('heading', { name: 'User', exact: true })).toBeVisible();
  expect(document.activeElement).toBe(elsewhere);

  await page.getByRole('row', { name: 'piet' }).click();
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(button('New')).toHaveFocus();
});

/**
 * The page of somebody whose own group may do everything.
 * @param by what they log in with: `kept` is what the web service keeps, and has no name
 */
async function openAsDeputy(by: 'password' | 'kept', others: readonly string[] = []) {
  const { demo, first } = await startDemoSystems({ recorders: ['depot'] });
  const { server } = first;
  // The deputy doesn't exist yet, so the group and its accounts are made under another log-in
  // first.
  await logIn(first, { by: 'password', username: 'admin', password: 'harbour' });
  const privileges = areas.flatMap(valuesOf);
  const offered = { privileges, cameras: [], softTriggers: [] };
  // With `undefined` for the group there is nothing to start from, so the edits make up the whole
  // of it: its name and every privilege on offer.
  const group = editGroup(undefined, changePrivileges({ name: 'Deputies' }, privileges, true), offered);
  const deputy = new User(server, 'deputy', 'Deputies');
  await resultsOf((callback) => server.addUser(callback, group, deputy, 'second key'));
  const { group: stored } = await findGroup(server, 'Deputies');
  // The rights are written in a second step, to the group as the recorder lists it after the
  // account was added.
  stored.permissions = group.permissions;
  await resultsOf((callback) => deputy.update(callback, stored));
  for (const name of others) {
    const other = new User(server, name, 'Deputies');
    await resultsOf((callback) => server.addUser(callback, stored, other, 'third key'));
  }
  const typed = { username: 'deputy', password: 'second key' };
  if (by === 'kept') {
    const body = new URLSearchParams({ s: server.id, u: typed.username, p: typed.password, output: 'json' });
    // Logs in by hand to get a genuine reply for the deputy. The demo gives that reply once more
    // to the automatic log-in below, in which the page never learns a username.
    const reply = await fetch(`${demo.url}${urls.login}`, { method: 'POST', body });
    await demo.answerOne(urls.login, { body: await reply.json() });
    server.canAutoLogin = true;
    await logIn(first, { by });
  } else await logIn(first, { by, ...typed });
  await openPage('pageUsers', first);
  await page.getByRole('row', { name: 'deputy' }).click();
  // Setting up has caused changes already, so callers compare two counts and don't expect a fixed
  // number.
  return { countChanges: async () => (await demo.changes()).length };
}

const toOtherGroup = () => page.getByRole('combobox', { name: 'User group' }).selectOptions('Gatekeepers');

test.each([
  { what: 'choose another group', by: 'password', change: toOtherGroup },
  { what: 'choose another group after a log-in without a name', by: 'kept', change: toOtherGroup },
  {
    what: 'take rights from their own group',
    by: 'password',
    change: () => tick(page.getByRole('treeitem', { name: 'Configuration' })),
  },
] as const)(
  'administrators who $what are asked before they lose what they cannot give back',
  async ({ by, change }) => {
    const { countChanges } = await openAsDeputy(by);
    const before = await countChanges();
    await change();
    await button('Apply').click();
    await expect.element(alert).toHaveTextContent('This takes rights from your own account.');
    await button('No').click();
    // "No" sends nothing and also keeps the edit, so the same "Apply" can ask again below.
    expect(await countChanges()).toBe(before);
    await button('Apply').click();
    await button('Yes').click();
    await expect.poll(countChanges).toBeGreaterThan(before);
  },
);

test('whoever deletes an account reads which one, and that it is their own, also under a new name', async () => {
  await openAsDeputy('password');
  await button('Delete').click();
  await expect.element(alert).toHaveTextContent('deputy You are logged in with this account. This will');
  await button('No').click();
  await field('Username').fill('kim');
  await field('Group name').fill('Chiefs');
  await button('Apply').click();
  await expect.element(page.getByRole('heading', { name: 'kim' })).toBeVisible();
  await button('Delete').click();
  // The log-in was made as "deputy", so the page has to have followed its own account through the
  // renaming of both the account and the group.
  await expect.element(alert).toHaveTextContent('kim You are logged in with this account. This will');
  await button('No').click();
  await page.getByRole('row', { name: 'piet' }).click();
  await button('Delete').click();
  // The warning comes straight after the name, which shows that no sentence about the own account
  // stands between them.
  await expect.element(alert).toHaveTextContent('piet This will permanently delete this user account.');
});

test('where nobody knows which account of a group is the own one, it may be any of them', async () => {
  // The kept log-in tells the page which group it acts for, but not which account. "deputy" and
  // "kim" are both in that group, so for either one the page can say no more than "may".
  await openAsDeputy('kept', ['kim']);
  await button('Delete').click();
  await expect.element(alert).toHaveTextContent('deputy You may be logged in with this account. This will');
  await button('No').click();
  await page.getByRole('row', { name: 'kim' }).click();
  await toOtherGroup();
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('This may take rights from your own account.');
});

test('the name of an account stays whole beside a long note in a small window', async () => {
  const { first } = await startDemoSystems({ recorders: ['depot'] });
  await loadSystem(first);
  const { container } = await openPage('pageUsers', first);
  await page.viewport(1024, 600);
  container.style.width = '794px'; // beside the left column
  await page.getByRole('row', { name: 'security desk' }).click();
  await expect.element(page.getByText('This account is managed elsewhere')).toBeVisible();
  const name = page.getByRole('heading', { name: 'security desk' }).element();
  const title = name.closest('.title') as HTMLElement;
  // `scrollWidth` exceeds `clientWidth` when the content is wider than its box, so this fails as
  // soon as the name or its line is cut off.
  for (const line of [name, title]) expect(line.scrollWidth).toBeLessThanOrEqual(line.clientWidth);
});
