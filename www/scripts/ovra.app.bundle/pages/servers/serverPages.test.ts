/*
 * Runs the whole application in a browser against a demo web service and a fake phone, and uses
 * the pages of recorders as a user would. A test starts with openServers, which leaves it on the
 * list; from there it presses buttons found by their names, and changes the demo behind the
 * application's back where something has to go wrong. Results are read from the screen, from the
 * stores, from the requests that the demo has received, or from the phone. Much of it happens
 * later than the click that causes it, hence the many expectations that wait.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { DemoOptions } from '../../../../../demo/steering';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { auth, operator, serverDefaults } from '../../../../../test/browser/operator';
import { renameWarehouse } from '../../../../../test/browser/renameWarehouse';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import { urls } from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import type { CredentialBridge } from '../../host/phoneShell';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import { stateContainer } from '../../stores/container';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import type { MigratedService } from '../../types/MigratedService';

/* The pages within the whole application: what users decide here, others have to carry out. */

const {
  live,
  servers,
  serversettingspage,
  serverAdd,
  serverStartPage,
  serverDetails,
  serverDetailsLoginEdit,
} = PageTypes;
/**
 * The whole name has to match: otherwise 'Edit' would also find "Don't Edit", and 'Remove' would
 * find "Don't Remove".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
const text = (words: string) => page.getByText(words, { exact: true });
const getPages = () => ApplicationStore.getState().pageHistory;
const currentPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/** A phone on the page of recorders of a demo web service. */
async function openServers(
  options: DemoOptions,
  settings: Partial<MigratedService> = { serverDefaults },
  credentials?: CredentialBridge,
) {
  const phone = startFakePhone(credentials && { credentials });
  const demo = await startDemo(options);
  // Settings given by a test replace the default as a whole: with {} the web service starts
  // without serverDefaults, so its recorders get no log-in from there.
  const application = await startApplication({
    ...withServices({ url: demo.url, ...settings }),
    application: { newAppDialogDismissed: true },
  });
  await expect.poll(StartupStore.isComplete).toBe(true);
  // Puts the live page beneath the list in the history. The test that comes from the settings
  // expects just this order.
  ApplicationActions.changePage(live);
  ApplicationActions.changePage(servers);
  return { phone, demo, application };
}

/**
 * Needs the details of a recorder or web service on the screen, where the Login button is. Fields
 * that aren't named stay as the editor shows them, so a Password alone leaves the username as it
 * was.
 */
async function saveLogin(values: Record<string, string>) {
  await button('Login').click();
  for (const [name, value] of Object.entries(values)) await field(name).fill(value);
  await button('Save').click();
}

/**
 * Reduces the requests to log-ins and log-outs, in the order in which the demo lists them. The
 * log-in path counts with POST only; other methods on it are left out.
 */
const getSessionCalls = async (demo: Demo) =>
  (await demo.requests()).flatMap(({ method, path }) =>
    path === urls.logout || (path === urls.login && method === 'POST') ? [path] : [],
  );

// Goes through saveServerLogin twice: the first password is refused, the second accepted. In
// between the panels must be empty, and afterwards they must hold the same cameras in the same
// slots.
test('a new log-in takes the place of the old session, can be mended, and outlives the run', async () => {
  const { demo, application } = await openServers({ recorders: ['northGate'] });
  await expect.element(text('Connected')).toBeVisible();
  const getShown = () => PanelStore.getCameras(live).map(({ slot, camera }) => `${slot}: ${camera.name}`);
  PanelActions.fillPanels({ id: live, cameras: CameraStore.getCameras() });
  const shown = getShown();
  expect(shown).toEqual(['0: Front door', '1: Back door']);
  await button('North Gate').click();
  // The calls are compared as a complete list further down, so the log-in of the first connection
  // has to be gone from it.
  await demo.forgetRequests();
  await saveLogin({ Password: 'last year' });
  await expect.element(text('Login Failed (Invalid Credentials)')).toBeVisible();
  // Either may arrive first: the log-out names the session that it ends.
  await expect.poll(async () => (await getSessionCalls(demo)).toSorted()).toEqual([urls.login, urls.logout]);
  expect(getShown()).toEqual([]);

  // saveLogin trims the blank after the username. If it stayed, the comparison with operator after
  // the restart would fail.
  await saveLogin({ Username: `${operator.username} `, Password: operator.password }); // as it was pasted
  await expect.element(text('Connected')).toBeVisible();
  await expect.poll(getShown, { message: 'the live page gets its camera back' }).toEqual(shown);
  // Only what was stored survives this, so the log-in found afterwards doesn't come from memory.
  await application.restart();
  const getLogin = () => ServerStore.getServers().map((server) => ServerStore.getUserData(server));
  await expect.poll(getLogin).toMatchObject([{ ...operator, enabled: true }]);
});

test('panels whose recorder refuses the log-in after a pause say so, and play once there is another', async () => {
  const { demo, phone } = await openServers({ recorders: ['northGate'] });
  await expect.element(text('Connected')).toBeVisible();
  ApplicationActions.changePage(live);
  const [camera] = CameraStore.getAllSourceCameras();
  // The password changes before the sessions end. The other way round, the application could log
  // in again with the old one in between, and nothing would be refused.
  await demo.setPassword(camera?.server.id ?? 0, operator.username, 'new');
  await demo.endSessions();
  phone.pause();
  await nextTurn();
  phone.resume();
  const told = text('North Gate: Login Failed (Invalid Credentials)');
  // More than one panel may show the message, so the first is enough here. The last check takes
  // them all: none may be left.
  await expect.element(told.first()).toBeVisible();

  ApplicationActions.changePage(servers);
  await button('North Gate').click();
  await saveLogin({ Password: 'new' });
  await expect.element(text('Connected')).toBeVisible();
  ApplicationActions.changePage(live);
  await expect.element(told).not.toBeInTheDocument();
});

test('a recorder that was renamed elsewhere has its new name as soon as the user looks at it', async () => {
  // Without polls a new name can arrive only through what the user does: opening the details,
  // going back to the list, or switching the recorder on.
  stopPolls();
  const { demo } = await openServers({ recorders: ['warehouse'] }, {});
  const rename = async (name: string) => {
    await renameWarehouse(demo, name);
    vi.advanceTimersByTime(5000); // just listed, it isn't asked for
  };
  await rename('Long Store');
  await button('Warehouse').click();
  await expect.element(page.getByRole('heading', { name: 'Long Store' })).toBeVisible();

  await rename('Cold Store');
  await button('Back').click();
  await expect.element(button('Cold Store')).toBeVisible();

  await rename('Old Store');
  const checkbox = page.getByRole('checkbox');
  // Off and on again. It is the switching on that makes switchServer ask for the recorders anew.
  await checkbox.click();
  await checkbox.click();
  await expect.element(button('Old Store')).toBeVisible();
});

// Only the log-in to the web service is wrong; serverDefaults are right. Once the first is mended,
// the recorder connects without a further log-in.
test('a wrong Tessaly password is told in the list, and another one is enough to mend it', async () => {
  const wrong = { auth: { ...auth, password: 'last year' }, serverDefaults };
  const { demo } = await openServers({ serviceLogin: 'qdm', recorders: ['northGate'] }, wrong);
  const told = 'The Tessaly login was refused. Check the username and the password.';
  await expect.element(page.getByRole('main').getByText(told)).toBeVisible();
  await button(demo.url).click();
  // The username stays empty in the editor, and saveServiceLogin then takes the known one. That is
  // why the stored auth is complete again although only a password was typed.
  await saveLogin({ Password: operator.password });
  await expect.element(text('Connected')).toBeVisible();
  expect(stateContainer.getState().service.services).toMatchObject([{ auth }]);
  await button('Back').click();
  await expect.element(page.getByRole('checkbox', { name: 'North Gate' })).toBeChecked();
});

// The box goes from checked to unchecked and back, with a password typed in between. saveLogin
// drops the password where passthrough is set, whatever the form still holds.
test('a password that was typed and then given up for passthrough is not saved', async () => {
  await openServers({ recorders: ['warehouse'] }, {});
  await button('Warehouse').click();
  await button('Login').click();
  const passthrough = page.getByRole('checkbox', { name: 'Use Passthrough' });
  await expect.element(passthrough).toBeChecked();
  await passthrough.click();
  await field('Password').fill('abandoned');
  await passthrough.click();
  await button('Save').click();
  await expect.element(text('Passthrough')).toBeVisible();
  // Searches all user data as one text, so that the password would be found under any key.
  expect(JSON.stringify(ServerStore.getState().userData)).not.toContain('abandoned');
});

test('where the vault stays closed, a typed password is said to last for this run only', async () => {
  // Reading fails, while put and remove succeed. The user still has to be told, as the password
  // can't be read back in the next run.
  const closed = {
    readAll: () => Promise.reject(new Error('Locked')),
    put: async () => {},
    remove: async () => {},
  };
  await openServers({ recorders: ['warehouse'] }, {}, closed);
  await button('Warehouse').click();
  await button('Login').click();
  // Passthrough has to go first: with it saveLogin would drop the password, keep nothing in the
  // vault, and have nothing to warn of.
  await page.getByRole('checkbox', { name: 'Use Passthrough' }).click();
  await field('Username').fill(operator.username);
  await field('Password').fill(operator.password);
  await button('Save').click();
  await expect
    .element(page.getByText('The change lasts only until the application is closed.'))
    .toBeVisible();
});

test('a web service that is out of reach since the start is deleted and edited with the recorders that were known before', async () => {
  const recorders = { recorders: ['northGate', 'warehouse'] } as const;
  const { demo, application } = await openServers(recorders, { serverDefaults, name: 'Harbour' });
  await expect.element(button('Warehouse')).toBeVisible();
  // The recorders were listed once before this, so the counts of 2 below must come from what was
  // stored in the first run.
  await demo.answer('*', { status: 503 });
  await application.restart();
  ApplicationActions.changePage(servers);
  await button(demo.url).click();
  for (const [name, question, answer] of [
    ['Address', 'This action will affect 2 servers.', "Don't Edit"],
    ['Delete', 'This action will remove 2 servers.', "Don't Remove"],
  ] as const) {
    await button(name).click();
    const dialog = page.getByRole('dialog');
    await expect.element(dialog.getByText(question)).toBeVisible();
    await expect.element(dialog.getByRole('heading', { name: 'Harbour' })).toBeVisible();
    // Declining leaves the web service as it was, so that the second round finds the same page and
    // the same two recorders.
    await button(answer).click();
  }
});

test('a web service that is back by itself reads as switched on, and only its recorders can be switched off', async () => {
  const { demo, application } = await openServers({ recorders: ['northGate', 'warehouse'] });
  await demo.setOffline(true);
  await application.restart();
  ApplicationActions.changePage(servers);
  await button(demo.url).click();
  const connection = page.getByRole('switch', { name: 'Connection' });
  await expect.element(connection).not.toBeChecked();
  // Nothing is pressed after this: the application has to notice by itself that the web service is
  // back.
  await demo.setOffline(false);
  await expect.element(connection).toBeChecked();
  await expect.element(connection).toBeDisabled();
});

test('an address is checked and trimmed, and the last web service goes with its passwords', async () => {
  const { phone, demo } = await openServers({ recorders: ['northGate', 'warehouse'] });
  const next = await startDemo({ recorders: ['northGate'] });
  await button('North Gate').click();
  await button('Address').click();
  await expect.element(text('This action will affect 2 servers.')).toBeVisible();
  await button('Edit').click();
  // In turn: the address already in use, a scheme that isn't for the web, a scheme without a host,
  // nothing, and an IPv4 address one part short, which URL parsing alone would accept by filling
  // it up.
  for (const typed of [demo.url, 'ftp://gate.example', 'https://', '', '192.168.1']) {
    await field('Address').fill(typed);
    await expect.element(button('OK')).toBeDisabled();
  }
  await field('Address').fill(` ${next.url} `);
  await button('OK').click();
  // The first demo has two recorders and this one has one, so the count tells that the list comes
  // from the new address.
  await expect.element(text('Displaying 1 server.')).toBeVisible();
  expect(stateContainer.getState().service.services).toMatchObject([{ url: next.url }]);

  await button('North Gate').click();
  await button('Delete').click();
  await button('Remove').click();
  await expect.poll(currentPage).toBe(serverStartPage);
  // With the only web service gone, no password may stay behind on the phone, neither its own nor
  // those of its recorders.
  expect(phone.credentials).toEqual(new Map());
});

/**
 * Waits a turn, so that the page change of one press is done before the next.
 */
const press = async (phone: { pressBack(): void }) => {
  phone.pressBack();
  await nextTurn();
};

// Each row names the pages opened in turn and the one where the user must end up. No recorder was
// chosen, so useTarget lets the details and the editor give way; in the second row both do, one
// after the other.
test.each<{ way: PageType[]; leads: PageType }>([
  { way: [live, servers, serverDetails], leads: servers },
  { way: [live, servers, serverDetails, serverDetailsLoginEdit], leads: servers },
  { way: [live, serverDetails], leads: live },
  { way: [serverDetails], leads: servers },
])(
  'without a recorder to show, $way leads to $leads, and the way back never returns',
  async ({ way, leads }) => {
    const { phone } = await openServers({}, {});
    // openServers has already been to other pages. The rows describe a history from its beginning,
    // so that one is dropped first.
    ApplicationActions.resetBackButtonQueue();
    for (const next of way) ApplicationActions.changePage(next);
    await expect.poll(currentPage).toBe(leads);
    const passed: PageType[] = [];
    // Listens only after the arrival, so the details opened on the way there don't count, only
    // those met on the way back.
    onTestFinished(ApplicationStore.listen(() => passed.push(currentPage())));
    // Goes back until the application exits. If it never did, the test would run into its time
    // limit.
    while (phone.exits === 0) await press(phone);
    expect(passed).not.toContain(serverDetails);
  },
);

test('who has come from the settings gets back to their page of recorders', async () => {
  await openServers({}, {});
  ApplicationActions.changePage(serversettingspage);
  ApplicationActions.changePage(serverAdd);
  await button('Cancel').click();
  // The page for adding has left the history, and the list lies beneath the settings just once.
  expect(getPages()).toEqual([live, servers, serversettingspage]);
});

test('on a wide screen the list stays beside the details, and chooses what they show', async () => {
  const size = { width: window.innerWidth, height: window.innerHeight };
  // Registered before the size changes, so that it is restored even if the test fails; later tests
  // share the window.
  onTestFinished(() => page.viewport(size.width, size.height));
  await page.viewport(1024, 768);
  await openServers({ recorders: ['northGate', 'warehouse'] });
  await button('Warehouse').click();
  await expect.element(page.getByRole('heading', { name: 'Warehouse' })).toBeVisible();
  // There is no step back before this: the button can be pressed only because the list is still
  // there.
  await button('North Gate').click();
  await expect.element(page.getByRole('heading', { name: 'North Gate' })).toBeVisible();

  // On a narrow screen just one of the two has room, and it must be the details.
  await page.viewport(390, 844);
  await expect.element(button('Warehouse')).not.toBeInTheDocument();
  await expect.element(text('Connection Status')).toBeVisible();
});
