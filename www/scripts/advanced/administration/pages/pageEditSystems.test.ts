/*
 * Drives the page of log-ins in a real browser against demo recorders, and checks what the user
 * sees, which requests are sent and what is stored. The stored lists in `state` outlive a test, so
 * a test that fills one empties it again when it finishes. The last test needs no page: it calls
 * the storing functions directly and compares the lists they leave behind.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { urls } from '../../../api-v2/head/urls';
import { Server } from '../../../api-v2/Server';
import { Service } from '../../../api-v2/Service';
import { subscribe } from '../../core/bus';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { disconnectSystem } from '../../systems/connectSystem';
import { createSystem } from '../../systems/createSystem';
import { logOutOfService } from '../../systems/leaveService';
import { loadSystem } from '../../systems/loadSystem';
import { logOut } from '../../systems/logOut';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { type LoginChoice, storeAutomaticLogin, storeChoice } from '../systems/loginChoices';
import { openPage } from '../testing/openPage';

new StateManager();
// Logs a system out when its id is published; an id that is no longer in the state is passed over.
subscribe('logoutServer', (id) => {
  const system = getSystem(id);
  if (system) logOut(system);
});

const { localStorageInfo: stored } = state;
/**
 * These are the very arrays that the state holds, so they have to be emptied in place with
 * `splice`. A new array assigned to the state would leave this list pointing at the old one.
 */
const lists = [stored.prompt, stored.passthrough, stored.autoLogin, stored.token];

const row = (name: string) => page.getByRole('row', { name });
const username = page.getByLabelText('Username', { exact: true });
const password = page.getByLabelText('Password', { exact: true });
const apply = page.getByRole('button', { name: 'Apply' });

test('a typed password goes to its own system alone, can be corrected, and is gone afterwards', async () => {
  onTestFinished(() => void stored.token.splice(0));
  const { demo } = await startDemoSystems({ recorders: ['northGate', 'fieldStation'] });
  const asked = vi.fn();
  subscribe('displayLoginCredentialsDialog', asked);
  // The forms of the log-in requests that have reached the demo recorders so far, oldest first, as
  // plain objects.
  const logins = async () =>
    (await demo.requests())
      .filter(({ path }) => path === urls.login)
      .map(({ form }) => Object.fromEntries(form));
  await openPage('pageEditSystems');

  await row('North Gate').click();
  // The trailing blank is deliberate: the log-in further down has to succeed in spite of it.
  await username.fill('admin ');
  // A name without a password is not enough to apply.
  await expect.element(apply).toBeDisabled();
  await password.fill('fence');
  // Field Station is ticked while the form holds a password for North Gate. It has to ask for its
  // own credentials in the dialog, stay unticked, and cause no log-in request.
  await page.getByRole('checkbox', { name: 'Field Station' }).click();
  expect(asked).toHaveBeenCalledTimes(1);
  await expect.element(page.getByRole('checkbox', { name: 'Field Station' })).not.toBeChecked();
  expect(await logins()).toEqual([]);

  await apply.click();
  await expect.element(row('North Gate')).toHaveTextContent('Login failed. Invalid username/password.');
  // After a refusal the password stays and has the focus, so that it can be corrected instead of
  // typed anew.
  await expect.element(password).toHaveValue('fence');
  await expect.element(password).toHaveFocus();
  await password.fill('gate');
  await apply.click();
  await expect.element(page.getByRole('checkbox', { name: 'North Gate' })).toBeChecked();
  await expect.element(row('North Gate')).toHaveTextContent(/admin.*Connected/);
  await expect.element(password).toHaveValue('');
  // Exactly two requests, in this order, show that each Apply sent one log-in and that nothing was
  // sent a second time behind the user's back.
  expect((await logins()).map(({ p }) => p)).toEqual(['fence', 'gate']);
  expect(asked).toHaveBeenCalledTimes(1);
});

test('a connected system stays so, with its session, until it accepts what is typed', async () => {
  onTestFinished(() => void stored.token.splice(0));
  const { first: system } = await startDemoSystems({ recorders: ['northGate'] });
  const loggedOut = vi.fn();
  subscribe('serverLoggedOut', loggedOut);
  await openPage('pageEditSystems');
  await row('North Gate').click();
  // Fills both fields each time, because the password is emptied after a log-in that succeeds.
  const type = async (typed: string) => {
    await username.fill('admin');
    await password.fill(typed);
    await apply.click();
  };
  await type('gate');
  await expect.element(row('North Gate')).toHaveTextContent('Connected');
  await expect.element(password).toHaveValue('');
  // Kept from the first log-in, to compare with after the refused one and after the next accepted
  // one.
  const { sessionId } = system.server;
  const [token] = stored.token;

  await type('fence');
  await expect.element(page.getByRole('status').getByText('Login failed.')).toBeVisible();
  await expect.element(password).toHaveValue('fence');
  // The refused log-in must not cost the system anything: it is still loaded, has the same
  // session, and its one stored token is unchanged.
  expect([system.loaded, system.server.sessionId, stored.token]).toEqual([true, sessionId, [token]]);

  await type('gate');
  await expect.element(password).toHaveValue('');
  // The accepted log-in brings a new session in place of the old one, without the system ever
  // being reported as logged out in between.
  expect(system.server.sessionId).not.toBe(sessionId);
  expect(loggedOut).not.toHaveBeenCalled();
});

test('a system that refuses a log-in for a reason of its own is quoted', async () => {
  const { demo } = await startDemoSystems({ recorders: ['northGate'] });
  // This reason is the recorder's own and not the usual one for a wrong password, so the row has
  // to show it word for word.
  await demo.answer(urls.login, { body: { success: false, errorText: 'The account has expired.' } });
  await openPage('pageEditSystems');
  await row('North Gate').click();
  await username.fill('admin');
  await password.fill('gate');
  await apply.click();
  await expect.element(row('North Gate')).toHaveTextContent('The account has expired.');
});

test('Cancel, and another system, show the choice that holds', async () => {
  await startDemoSystems({ recorders: ['northGate', 'warehouse'] });
  await openPage('pageEditSystems');
  const passthrough = page.getByRole('radio', { name: 'Use the access' });
  await row('Warehouse').click();
  await expect.element(passthrough).toBeChecked();
  // Neither the other choice nor the typed password is applied, so Cancel has to bring back the
  // passthrough and empty the field.
  await page.getByRole('radio', { name: 'Log in with' }).click();
  await password.fill('secret');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(passthrough).toBeChecked();
  await expect.element(password).toHaveValue('');
  await row('North Gate').click();
  // North Gate offers no access through the web service, so that choice is disabled and the form
  // falls back to a name and a password.
  await expect.element(passthrough).toBeDisabled();
  await expect.element(page.getByRole('radio', { name: 'Log in with' })).toBeChecked();

  // Only the choice that needs a name and a password waits for them, whatever other systems need.
  await expect.element(apply).toBeDisabled();
  await page.getByRole('radio', { name: 'Ask for' }).click();
  await expect.element(apply).toBeEnabled();
  await page.getByRole('radio', { name: 'Log in with' }).click();
  await username.fill('admin');
  await password.fill('fence');
  await apply.click();
  const refusal = page.getByRole('status').getByText('Login failed.');
  await expect.element(refusal).toBeVisible();

  // What is typed goes only with the user's consent.
  await row('Warehouse').click();
  // Another row is chosen while the form is edited, so a question comes first. No keeps the typed
  // password in place.
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect.element(password).toHaveValue('fence');
  await row('Warehouse').click();
  // Yes opens Warehouse, and the refusal that belonged to North Gate goes. Apply is enabled with
  // empty fields because Warehouse's passthrough needs nothing typed.
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect.element(refusal).not.toBeInTheDocument();
  await expect.element(apply).toBeEnabled();
});

test('a log-in of one’s own is the choice that holds, also where the web service has an access', async () => {
  onTestFinished(() => void stored.token.splice(0));
  await startDemoSystems({ recorders: ['oldMill'] });
  await openPage('pageEditSystems');
  const passthrough = page.getByRole('radio', { name: 'Use the access' });
  const own = page.getByRole('radio', { name: 'Log in with' });
  await row('Old Mill').click();
  await expect.element(passthrough).toBeChecked();
  await own.click();
  await username.fill('admin');
  await password.fill('grindstone');
  await apply.click();
  await expect.element(row('Old Mill')).toHaveTextContent(/admin.*Connected/);
  // Choosing the row again fills the form from what is stored, so the check below does not merely
  // see the radio button that was clicked before.
  await row('Old Mill').click();
  await expect.element(own).toBeChecked();
});

test('whoever comes back reads that their password was emptied, and not after it has done its work', async () => {
  onTestFinished(() => void stored.token.splice(0));
  await startDemoSystems({ recorders: ['northGate'] });
  const shown = await openPage('pageEditSystems');
  // Hides and shows the same page at once, with no wait between, so whatever was under way when it
  // was hidden is still under way when it returns.
  const leaveAndReturn = () => {
    shown.hide();
    shown.show();
  };
  const notice = page.getByText('Please type it again.');
  await row('North Gate').click();
  await username.fill('admin');
  await password.fill('gate');
  leaveAndReturn();
  // Only the password is emptied on leaving; the name stays.
  await expect.element(username).toHaveValue('admin');
  await expect.element(password).toHaveValue('');
  await expect.element(notice).toBeVisible();

  // Typing the password again is what was asked for, so the notice goes with it.
  await password.fill('gate');
  await expect.element(notice).not.toBeInTheDocument();
  await apply.click();
  // The page is left straight after Apply, without waiting for the answer. The password has been
  // sent by the user's own wish, so its being emptied needs no notice this time.
  leaveAndReturn();
  await expect.element(row('North Gate')).toHaveTextContent(/admin.*Connected/);
  await expect.element(notice).not.toBeInTheDocument();
});

test('whoever comes back to a refused log-in still reads that it was refused', async () => {
  const { first } = await startDemoSystems({ recorders: ['warehouse'] });
  // The system is connected before the page opens, so the refusal below concerns new credentials
  // and not the first connection.
  await loadSystem(first);
  const shown = await openPage('pageEditSystems');
  await row('Warehouse').click();
  await page.getByRole('radio', { name: 'Log in with' }).click();
  await username.fill('admin');
  await password.fill('fence');
  await apply.click();
  const notice = page.getByRole('status');
  await expect.element(notice).toHaveTextContent('Login failed.');
  shown.hide();
  // The typed password is gone after the return, but the reason for the refusal has to be readable
  // still.
  shown.show();
  await expect.element(password).toHaveValue('');
  await expect.element(notice).toHaveTextContent('Login failed.');
});

test('whoever would lose what is typed on another page of a system is asked before it is logged out', async () => {
  const { first: system } = await startDemoSystems({ recorders: ['warehouse'] });
  await loadSystem(system);
  await openPage('tabSystem', system);
  const name = page.getByRole('textbox', { name: 'System name' });
  await expect.element(name).toHaveValue('Warehouse');
  // This name is typed but not saved, which is what each of the three ways out below would lose.
  await name.fill('Store');
  const logins = await openPage('pageEditSystems');
  // The tab of the system stays open beside this page, so Apply is looked up within the container
  // of the log-ins; a search of the whole document could meet a button of the other page.
  const inLogins = page.elementLocator(logins.container);
  const box = page.getByRole('checkbox', { name: 'Warehouse' });
  await row('Warehouse').click();
  const apply = inLogins.getByRole('button', { name: 'Apply' });
  // A new log-in, the unticked box and the log-out from the web service each have to ask first.
  // After three times No the system is still connected and the typed name still there.
  for (const leave of [() => apply.click(), () => box.click(), logOutOfService]) {
    await leave();
    await page.getByRole('button', { name: 'No', exact: true }).click();
  }
  await expect.element(box).toBeChecked();
  await expect.element(name).toHaveValue('Store');
  // `dispatchEvent` returns false when a listener has cancelled the event, which is how a page has
  // the browser ask before it closes.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
  await box.click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect.element(box).not.toBeChecked();
});

test('a ticked box logs in with what the web service keeps, and so does the next start', async () => {
  onTestFinished(() => void stored.autoLogin.splice(0));
  const { first } = await startDemoSystems({ recorders: ['oldMill'] });
  await openPage('pageEditSystems');
  await page.getByRole('checkbox', { name: 'Old Mill' }).click();
  await expect.element(page.getByRole('checkbox', { name: 'Old Mill' })).toBeChecked();
  // Polled, since the id may be stored a little later than the box shows its tick.
  await expect.poll(() => stored.autoLogin).toEqual([first.server.id]);
});

/**
 * Fixes the choice and leaves the server open, so that each case in the table below is a function
 * of the server alone, as `storeAutomaticLogin` is already.
 */
const chose = (choice: LoginChoice) => (server: Server) => storeChoice(server, choice);

/** In which lists system 7 is, by their first letters, when it was in all of them before. */
test.each([
  ['the access of the web service', false, chose('passthrough'), ['passthrough', 'autoLogin']],
  ['what the web service keeps', true, chose('passthrough'), ['token']],
  ['a question each time', true, chose('prompt'), ['prompt']],
  ['a name and a password', false, chose('credentials'), ['token']],
  ['an automatic log-in', true, storeAutomaticLogin, ['prompt', 'passthrough', 'autoLogin']],
  ['a disconnection', false, (server: Server) => disconnectSystem(createSystem(server)), ['prompt']],
] as const)('%s is stored for its system alone', (_name, canAutoLogin, store, expected) => {
  onTestFinished(() => {
    for (const list of lists) list.splice(0);
  });
  // Ids 7 and 70 are chosen because one begins with the other: code that compared only parts of an
  // id would also touch system 70.
  const server = new Server(new Service(''), 'Mill', '7');
  server.canAutoLogin = canAutoLogin;
  // Both systems start in all four lists, so a case shows what is removed. With the passthrough
  // and `canAutoLogin` false, 7 keeps its places in `passthrough` and `autoLogin` and loses those
  // in `prompt` and `token`.
  for (const list of [stored.prompt, stored.passthrough, stored.autoLogin]) list.push('7', '70');
  for (const serverId of ['7', '70']) stored.token.push({ serverId, username: 'admin', token: 'T' });
  store(server);
  const { prompt, passthrough, autoLogin } = stored;
  const listed = { prompt, passthrough, autoLogin, token: stored.token.map(({ serverId }) => serverId) };
  // Gives the names of the lists that contain the id, in the order of `listed`. The expected
  // arrays have to follow the same order, since `toEqual` compares position by position.
  const holding = (id: string) =>
    Object.entries(listed).flatMap(([name, ids]) => (ids.includes(id) ? name : []));
  expect(holding('7')).toEqual(expected);
  // System 70 has to be in all four lists still, whatever was stored for 7.
  expect(holding('70')).toEqual(Object.keys(listed));
});
