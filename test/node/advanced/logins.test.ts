/*
 * Checks how systems are logged in to, refused, remembered and logged out of, as seen from the
 * page and from the demo service. A typical test reads the ids, has the page ask for a password,
 * types a log-in and polls until the system counts as loaded. The service can hold, delay or fail
 * its answers, and it tells which requests came and how many sessions are open. openTab stays in
 * the same browser and openElsewhere uses another one, which separates what a browser remembers
 * from what a stranger would get.
 */
import { expect, test } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { findSecrets } from '../../findSecrets';
import { openClient } from './openClient';
import { STORED } from './stored';
import {
  askForPassword,
  configuration,
  listIds,
  listLoaded,
  publish,
  storeChoices,
  typeLogin,
} from './systems';

/**
 * A letter beyond ASCII, a blank and an "&" would arrive changed if the form were not encoded
 * properly.
 */
const PASSWORD = 'pä ss&1';

test('systems come back at the next start without a password, and a silent one holds up nobody', async () => {
  const { page, demo, openTab } = await openClient({
    recorders: ['depot', 'northGate', 'warehouse'],
    longSessionIds: true,
  });
  const ids = await listIds(page);
  await page.locator('#configuration[aria-pressed=true]').waitFor();
  await publish(page, 'loadServer', ids['Harbour Depot']);
  await publish(page, 'loadServer', ids.Warehouse);
  await askForPassword(page, ids['North Gate'] ?? '');
  await typeLogin(page, 'operator', PASSWORD);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'North Gate', 'Warehouse']);

  // The answer is held back, neither given nor refused, so the depot stays silent while the other
  // two have to load without it.
  demo.hold({ path: urls.getCameraList, recorder: ids['Harbour Depot'] ?? '' });
  const next = await openTab();
  await next.locator('#live[aria-pressed=true]').waitFor();
  await expect.poll(() => listLoaded(next)).toEqual(['North Gate', 'Warehouse']);
  demo.release(urls.getCameraList);
  await expect.poll(() => listLoaded(next)).toEqual(['Harbour Depot', 'North Gate', 'Warehouse']);

  // Texts of 6 characters or fewer are left out, since they could turn up in stored data by
  // chance. One as long as PASSWORD, with 7, still counts.
  const secrets = demo.secrets().filter((secret) => secret.length > 6);
  // With no secrets to look for, the next check would pass without proving anything.
  expect(secrets.length).toBeGreaterThan(3);
  expect(findSecrets(await next.evaluate<string>(STORED), secrets)).toEqual([]);
});

test('a password that was typed in one browser lets in nobody who comes with another one', async () => {
  const { page, openTab, openElsewhere } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', PASSWORD);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  const other = await openElsewhere(configuration);
  await other.getByRole('button', { name: 'Connect All', exact: true }).click();
  await other.getByRole('dialog', { name: 'Log In' }).waitFor();
  const next = await openTab();
  await expect.poll(() => listLoaded(next)).toEqual(['North Gate']);
  // Looked at last, after a new tab of the first browser has loaded the system, so that a log-in
  // shared by mistake has had time to show.
  expect(await listLoaded(other)).toEqual([]);
});

test('a wrong password is told, and the right one connects, also where a blank was pasted with the name', async () => {
  const { page } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', 'wrong');
  await page.getByRole('alert').getByText('Login failed. Invalid username/password.').waitFor();
  expect(await page.locator('#usernamePrompt').inputValue()).toBe('');
  await typeLogin(page, 'operator ', PASSWORD);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test('every system that asks for a password gets its turn, and none takes the place of one that is answered', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate', 'boathouse', 'fieldStation'] });
  const ids = await listIds(page);
  await storeChoices(page, { prompt: Object.values(ids) });
  await page.reload();
  const dialog = page.getByRole('dialog', { name: 'Log In' });
  // All the questions have the same title, so this text is what tells them apart.
  const addressOf = async () => (await dialog.locator('p span').last().textContent()) ?? '';
  await dialog.waitFor();
  const first = await addressOf();
  await dialog.getByLabel('Username').fill('somebody');
  // The first question has a name typed into it when North Gate is made to ask. If that took over
  // the dialog, its text would change, unless North Gate was the one already in question.
  await askForPassword(page, ids['North Gate'] ?? '');
  expect(await addressOf()).toBe(first);

  await page.keyboard.press('Escape');
  const seen = [first];
  // Escape has closed the first question, "Cancel" closes the second and "Close" the third, so
  // each way out has to lead on to the next system. The empty field shows that "somebody" is not
  // carried over.
  for (const button of ['Cancel', 'Close']) {
    expect(await dialog.getByLabel('Username').inputValue()).toBe('');
    seen.push(await addressOf());
    await dialog.getByRole('button', { name: button }).click();
  }
  await dialog.waitFor({ state: 'detached' });
  // A set drops duplicates, so 3 means that three different systems had their turn.
  expect(new Set(seen).size).toBe(3);
  expect(demo.requests(urls.login).filter(({ method }) => method === 'POST')).toEqual([]);
});

test('a system that is open to all and tells of no permissions is watched, and offers its recordings', async () => {
  const { page } = await openClient({ recorders: ['campus'] });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.locator('#live[aria-pressed=true]').waitFor();
  await page.locator('#search').waitFor();
});

test.each([
  { recorder: 'northGate', name: 'North Gate' },
  { recorder: 'boathouse', name: 'Boathouse' },
] as const)(
  'who answers the question of $name at the start gets live video, also after a reload',
  async ({ recorder, name }) => {
    const { page } = await openClient({ recorders: [recorder] });
    const { [name]: id = '' } = await listIds(page);
    await storeChoices(page, { prompt: [id] });
    // The first visit is left without an answer, so the question has to come again with the
    // second.
    for (const _visit of ['first', 'second']) {
      await page.reload();
      await page.locator('#configuration[aria-pressed=true]').waitFor();
      await page.getByRole('dialog', { name: 'Log In' }).waitFor();
    }
    await typeLogin(page, 'operator', PASSWORD);
    await page.locator('#live[aria-pressed=true]').waitFor();
    expect(await listLoaded(page)).toEqual([name]);
  },
);

test('a system whose log-in the web service keeps comes back, until the user disconnects it', async () => {
  const { page, openTab } = await openClient({ recorders: ['oldMill'], address: configuration });
  const row = page.getByRole('row').filter({ hasText: 'Old Mill' });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await expect.poll(() => listLoaded(page)).toEqual(['Old Mill']);
  const next = await openTab();
  await expect.poll(() => listLoaded(next)).toEqual(['Old Mill']);

  await row.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Disconnect' }).click();
  // Once the row tells of it, the disconnection has taken effect, and the next tab cannot start
  // ahead of it.
  await row.getByText('Disconnected by user.').waitFor();
  const last = await openTab();
  // An empty list proves something only after the page has started, hence the wait for its mode.
  await last.locator('#configuration[aria-pressed=true]').waitFor();
  expect(await listLoaded(last)).toEqual([]);
});

test('a system that does not answer a typed password is told to be out of reach', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  // A status of 500 says nothing about the password, so the page has to speak of a system out of
  // reach and not of a failed login.
  demo.refuseLogins(id, 500);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', PASSWORD);
  await page.getByText('You cannot access North Gate right now.').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test('no session is left when the page is left, or when a system is logged in to again and again', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  // The second round logs in while the first user is still connected. The first session has to
  // end, or two would be open after the loop.
  for (const username of ['operator', 'keeper']) {
    await askForPassword(page, id);
    await typeLogin(page, username, username === 'operator' ? PASSWORD : 'läns "2" \\');
    // The list alone would not do in the second round, since North Gate may still count as loaded
    // for the first user.
    await expect
      .poll(() => page.evaluate(`KZ.controller.state.serversInfo[0].instance.server.username`))
      .toBe(username);
    await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  }
  // Polled, because the end of the older session may reach the service after the new one is in
  // use.
  await expect.poll(() => demo.openLogins().recorder).toBe(1);
  // Nothing is pressed to log out; leaving the page has to be enough to bring the count from 1 to
  // 0.
  await page.goto('about:blank');
  await expect.poll(() => demo.openLogins().recorder).toBe(0);
});

test('who logs out of the web service leaves no session and no choice behind, in any window', async () => {
  const { page, demo, openTab } = await openClient({ recorders: ['northGate'], serviceLogin: 'qdm' });
  await page.getByLabel('Username').fill('operator');
  await page.getByLabel('Password').fill(PASSWORD);
  await page.getByRole('button', { name: 'Log In' }).click();
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', PASSWORD);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  const second = await openTab();
  await expect.poll(() => listLoaded(second)).toEqual(['North Gate']);
  // Each tab has a session of its own, so there are two for a single log-out to end.
  expect(demo.openLogins().recorder).toBe(2);

  await page.locator('#authButton').click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  // Log-out was chosen in the first window only, yet the second has to return to the log-in form
  // as well. The sessions are counted after both have done so.
  for (const left of [page, second]) await left.getByLabel('Username').waitFor();
  expect(demo.openLogins()).toMatchObject({ recorder: 0, service: 0 });
  expect(await page.evaluate('localStorage.length')).toBe(0);
});

test('a soft trigger is switched off before its session ends, and the next log-in holds', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  await askForPassword(page, id);
  await typeLogin(page, 'operator', PASSWORD);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  // The triggers may come after the system counts as loaded.
  const countTriggers = () => page.evaluate('KZ.controller.state.serversInfo[0].instance.triggers.length');
  await expect.poll(countTriggers).toBeGreaterThan(0);
  demo.forgetRequests();
  // With slow answers to the switching, a log-out that did not wait its turn would overtake the
  // "off" and show in the records.
  demo.delay({ path: urls.trigger, method: 'POST' }, 200);
  // Switching on, logging out and logging in follow each other without a pause, so the page itself
  // has to put their requests in order. The subscription switches the trigger off when
  // deactivateTrigger is published, which the log-out has to bring about.
  await page.evaluate(`(() => {
    KZ.subscribe('deactivateTrigger', (trigger) => trigger.toggle(0));
    const [trigger] = KZ.controller.state.serversInfo[0].instance.triggers;
    trigger.toggle(1);
    KZ.publish('logoutServer', '${id}');
    KZ.publish('loginWithCredentials', '${id}', 'operator', '${PASSWORD}');
  })()`);
  await expect.poll(() => demo.requests(urls.logout).length).toBe(1);
  const sent = demo.requests(urls.trigger).filter(({ method }) => method === 'POST');
  const [logout] = demo.requests(urls.logout);
  // The query is a list of pairs, and the value of "s" in the log-out is the session that ends.
  // Both switchings have to carry the same one; an "off" under the new session would come too
  // late.
  const session = logout?.query.find(([name]) => name === 's')?.[1];
  expect(sent.map(({ form }) => Object.fromEntries(form))).toMatchObject([
    { state: 'on', s: session },
    { state: 'off', s: session },
  ]);
  await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  expect(demo.openLogins().recorder).toBe(1);
});

test.each(['told to be over', 'refused'])(
  'a session that has ended, and is then %s, is replaced with the next sign of life',
  async (answer) => {
    const { page, demo } = await openClient({ recorders: ['northGate'] });
    // Sets how a check of an ended session is answered: by a refusal in the second case, otherwise
    // by being told that it is over. Both have to lead to a new log-in.
    demo.refuseSessionChecks(answer === 'refused');
    await page.clock.install();
    await page.reload();
    const { 'North Gate': id = '' } = await listIds(page);
    await askForPassword(page, id);
    await typeLogin(page, 'operator', PASSWORD);
    await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
    demo.endSessions();
    await page.clock.fastForward(60_000); // at once, so that no time runs out for the log-in that follows
    // The sessions were ended above, so this one can only come from a new log-in, for which nobody
    // has typed anything.
    await expect.poll(() => demo.openLogins().recorder).toBe(1);
    await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
  },
);

test('a list of systems that could not be had is asked for again', async () => {
  const { page, demo } = await openClient({
    recorders: ['depot'],
    // Set while the client is prepared, because the first request for the list already has to
    // fail.
    prepare: (service) => service.answer(urls.getServerList, { status: 500 }),
  });
  await page.getByText('The list of systems could not be loaded.').waitFor();
  await page.locator('#configuration').click();
  // Held before the button is pressed. A quick answer could otherwise remove the notice about
  // connecting before it is seen.
  demo.hold(urls.getServerList);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Connecting to the systems…').waitFor();
  demo.release(urls.getServerList);
  await page.getByText('Connecting to the systems…').waitFor({ state: 'detached' });
  expect(await listIds(page)).toEqual({ 'Harbour Depot': expect.any(String) });
});

test('each system starts as the user has chosen', async () => {
  const { page, openTab } = await openClient({
    recorders: ['depot', 'warehouse', 'northGate', 'oldMill', 'boathouse'],
  });
  const ids = await listIds(page);
  const idsOf = (...names: string[]) => names.map((name) => ids[name]);
  // Warehouse is enabled and Old Mill is under autoLogin, and both come by themselves. North Gate
  // is enabled but set to ask, so it comes after the password is typed. The depot has no choice
  // stored and stays out. Boathouse is enabled, yet it neither loads nor leaves a question open.
  await storeChoices(page, {
    enabled: idsOf('Warehouse', 'Boathouse', 'North Gate'),
    autoLogin: idsOf('Old Mill'),
    prompt: idsOf('North Gate'),
  });
  const next = await openTab();
  await expect.poll(() => listLoaded(next)).toEqual(['Old Mill', 'Warehouse']);
  await typeLogin(next, 'operator', PASSWORD);
  await expect.poll(() => listLoaded(next)).toEqual(['North Gate', 'Old Mill', 'Warehouse']);
  expect(await next.getByRole('dialog').count()).toBe(0);
  expect(await next.evaluate('KZ.controller.state.localStorageInfo.token')).toEqual([]);
});

test.each([
  { errorText: 'Login failed.', told: 'Login failed. Invalid username/password.' },
  { errorText: 'Invalid user name or password.', told: 'Invalid user name or password.' },
])(
  'a token that is refused with "$errorText" is sent once, and leads to the question for a password',
  async ({ errorText, told }) => {
    const { page, demo, openTab } = await openClient({ recorders: ['northGate'] });
    const { 'North Gate': id = '' } = await listIds(page);
    await askForPassword(page, id);
    await typeLogin(page, 'operator', PASSWORD);
    await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
    const logins = { path: urls.login, method: 'POST' };
    // The refusal is a regular answer with success false. Of the two texts, "Login failed." is
    // shown with more words added, and the other one just as it came.
    demo.answer(logins, { body: { success: false, errorText } });
    demo.forgetRequests();
    // The new tab starts with what the first log-in has left in this browser, and so sends a
    // log-in before anybody types.
    const next = await openTab();
    await next.getByRole('dialog', { name: 'Log In' }).waitFor();
    await next.evaluate(`dispatchEvent(new Event('online'))`); // whatever has failed is asked for again
    await typeLogin(next, 'operator', PASSWORD);
    await next.getByRole('alert').getByText(told).waitFor();
    // One is the token at the start, the other the typed password. A third would mean that the
    // online event had sent the refused token again.
    expect(demo.requests(urls.login).filter(({ method }) => method === 'POST')).toHaveLength(2);
    demo.release(logins);
    await typeLogin(next, 'operator', PASSWORD);
    await expect.poll(() => listLoaded(next)).toEqual(['North Gate']);
  },
);

test('where the web service keeps a log-in no more, "Connect" asks for a password', async () => {
  const { page } = await openClient({ recorders: ['northGate'], address: configuration });
  const { 'North Gate': id = '' } = await listIds(page);
  // The choice says that the system logs in by itself, though North Gate needs a password that
  // nobody has given. "Connect" therefore has to ask and not rely on the choice.
  await storeChoices(page, { enabled: [id], autoLogin: [id] });
  await page.reload();
  await page.getByRole('row').filter({ hasText: 'North Gate' }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Connect', exact: true }).click();
  await page.getByRole('dialog', { name: 'Log In' }).waitFor();
});
