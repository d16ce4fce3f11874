import { type ReactNode, StrictMode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { DemoOptions, RecorderName } from '../../../../../../demo/steering';
import { addService } from '../../../../../../test/browser/addService';
import { type Demo, startDemo } from '../../../../../../test/browser/demo';
import { fakeScreen, startFakePhone } from '../../../../../../test/browser/fakePhone';
import { finger } from '../../../../../../test/browser/finger';
import { operator } from '../../../../../../test/browser/operator';
import { playHabit } from '../../../../../../test/browser/playHabit';
import { render } from '../../../../../../test/browser/render';
import { composeLastWord, coverPageForField } from '../../../../../../test/inside/habits/softKeyboard';
import { Server, urls } from '../../../../api-v2';
import { fallAsleep, wakeUp } from '../../../../api-v2/request/network';
import ApplicationActions from '../../../actions/ApplicationActions';
import ServiceActions from '../../../actions/ServiceActions';
import UiStateActions from '../../../actions/UiStateActions';
import { runLater } from '../../../libs/flux/runLater';
import { OemContent } from '../../../libs/OemContent';
import { type PageType, PageTypes } from '../../../libs/PageTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import { stateContainer } from '../../../stores/container';
import { filterList, getListFilter } from '../../../stores/container/list';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import UiStateStore from '../../../stores/UiStateStore';
import { FormTypes } from '../../../types/FormTypes';
import { CONTAINER_KEY, resetAllData } from '../../../utils/storage/container';
import { readDocument } from '../../../utils/storage/documents';
import { openStorage } from '../../../utils/storage/openStorage';
import { SERVER_LIST_ID } from '../list/serverListId';
import { AddServerForm } from './AddServerForm';
import { AddServerPage } from './AddServerPage';
import { ServerAddFooter } from './ServerAddFooter';
import { ServerAddForm } from './ServerAddForm';
import { VALIDATION_RESPONSE_STRINGS as MESSAGES } from './validationResponseStrings';

const id = FormTypes.serverStartPageAdd;
const address = page.getByLabelText('Address');
const username = page.getByLabelText('Username', { exact: true });
const password = page.getByLabelText('Password', { exact: true });
const passthrough = page.getByRole('checkbox', { name: 'Use Passthrough' });
const status = page.getByRole('status');
const button = (name: string) => page.getByRole('button', { name, exact: true });

const currentPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const added = () => stateContainer.getState().service.services;
const countRequests = async (demo: Demo, path: string) => (await demo.requests(path)).length;

async function show(content: ReactNode = <AddServerPage />) {
  onTestFinished(() => {
    ApplicationActions.resetAllData();
    stateContainer.dispatch(resetAllData());
  });
  ApplicationActions.changePage(PageTypes.serverAdd);
  const { container } = render(<StrictMode>{content}</StrictMode>);
  container.style.height = '100vh';
  await new Promise<void>(runLater); // the form is created in a turn of its own
}

async function enterAddress(text: string) {
  await address.fill(text);
  await userEvent.keyboard('{Enter}');
}

/** Goes as far as the log-in to a demo web service. */
async function find(options: DemoOptions) {
  const demo = await startDemo(options);
  await show();
  await enterAddress(demo.url);
  await expect.element(button('LOGIN')).toBeVisible();
  return demo;
}

test('an open recorder takes an address and two presses of Enter, also without a scheme and with a blank', async () => {
  const demo = await startDemo();
  const typed = new URL(demo.url).host;
  await show();
  await expect.element(address).toHaveFocus();
  await expect.element(button('NEXT')).toBeDisabled();

  await enterAddress(`${typed} `);
  await expect.element(status).toHaveTextContent('Harbour Depot found.');
  await expect.element(passthrough).toBeChecked();
  await expect.element(button('LOGIN')).toHaveFocus();
  await userEvent.keyboard('{Enter}');

  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(added()).toMatchObject([{ url: typed, protocol: '', name: 'Harbour Logistics' }]);
  expect(ServiceStore.getServices()).toHaveLength(1);
});

test('a recorder whose log-in the web service keeps is added without one', async () => {
  await find({ recorders: ['oldMill'] });
  await expect.element(passthrough).toBeChecked();
  await userEvent.keyboard('{Enter}');
  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(added()).toMatchObject([{ serverDefaults: { useCredentials: false } }]);
});

test('an address with https:// is not tried over HTTP, and its message names the certificate', async () => {
  const demo = await startDemo();
  await show();
  await enterAddress(demo.url.replace('http', 'https'));
  await expect.element(status).toHaveTextContent(MESSAGES.serverType);
  expect(await demo.requests()).toEqual([]);
});

test('a wrong password is told and can be looked at; the right one adds the web service and is logged out', async () => {
  const demo = await find({ recorders: ['northGate'] });
  await expect.element(button('LOGIN')).toBeDisabled();
  await userEvent.keyboard('admin {Enter}gade{Enter}'); // with a blank, as it may be pasted

  await expect.element(status).toHaveTextContent(MESSAGES.invalidLogin);
  await button('Show password').click();
  await expect.element(password).toHaveAttribute('type', 'text');
  await expect.element(password).toHaveValue('gade');
  await expect.element(password).toHaveFocus();
  expect(added()).toEqual([]);

  await userEvent.keyboard('gate');
  await expect.element(status).toHaveTextContent('North Gate found.');
  await userEvent.keyboard('{Enter}');
  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(added()).toMatchObject([{ serverDefaults: { username: 'admin', password: 'gate' } }]);
  await expect.poll(() => countRequests(demo, urls.logout)).toBe(1);
});

test.each<{ behind: string; options: DemoOptions; found: string; kept: string }>([
  {
    behind: 'a log-in of its own',
    options: { serviceLogin: 'qdm' },
    found: 'Tessaly Server found.',
    kept: 'auth',
  },
  {
    behind: 'several recorders',
    options: { recorders: ['northGate', 'northGate', 'fieldStation'] },
    found: '3 servers found.',
    kept: 'serverDefaults',
  },
])('a web service with $behind is added without a check', async ({ options, found, kept }) => {
  const demo = await find(options);
  await expect.element(status).toHaveTextContent(found);
  stateContainer.dispatch(filterList(SERVER_LIST_ID, 'gate'));
  UiStateActions.setListSelection({ id: SERVER_LIST_ID, selected: 'recent' });
  await userEvent.keyboard('anybody{Enter}anything{Enter}');

  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(added()).toMatchObject([{ [kept]: { username: 'anybody', password: 'anything' } }]);
  expect(getListFilter(stateContainer.getState(), SERVER_LIST_ID)).toBe('');
  expect(UiStateStore.getListSelection(SERVER_LIST_ID)).toBe('all');
  expect(await countRequests(demo, urls.login)).toBe(0);
});

test('a log-in that was given up for passthrough is neither checked nor kept', async () => {
  const demo = await find({});
  await passthrough.click();
  await userEvent.keyboard('admin{Enter}abandoned');
  await expect.element(password).toHaveValue('abandoned');
  await passthrough.click();
  await button('LOGIN').click();

  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(JSON.stringify(stateContainer.getState())).not.toContain('abandoned');
  expect(await countRequests(demo, urls.login)).toBe(0);
});

test.each<{ what: string; steer: (demo: Demo) => Promise<void>; told: string }>([
  { what: 'refuses the connection', steer: (demo) => demo.closeAddress(demo.url), told: MESSAGES.serverType },
  {
    what: 'is a foreign web site',
    steer: (demo) => demo.answer('*', { body: '<!doctype html><h1>Welcome</h1>' }),
    told: MESSAGES.serverType,
  },
  {
    what: 'fails at its list',
    steer: (demo) => demo.answer(urls.getServerList, { status: 500 }),
    told: MESSAGES.serverList,
  },
  {
    what: 'has no recorder',
    steer: (demo) => demo.answer(urls.getServerList, { body: { success: true, list: [] } }),
    told: 'This web service has no servers yet.',
  },
])('an address that $what is told so, and stays to be mended', async ({ steer, told }) => {
  const demo = await startDemo();
  await steer(demo);
  await show();
  await enterAddress(demo.url);

  await expect.element(status).toHaveTextContent(told);
  await expect.element(address).toHaveValue(demo.url);
  await expect.element(address).toHaveFocus();
  await userEvent.keyboard('x');
  await expect.element(status).not.toHaveTextContent(told);
  await expect.element(button('NEXT')).toBeEnabled();
});

test('the beginning of an IP address does not lead to somebody else', async () => {
  const demo = await startDemo();
  await show();
  await enterAddress(demo.url.replace('127.0.0.1', '127.1'));
  await expect.element(status).toHaveTextContent(MESSAGES.serverType);
  expect(await demo.requests()).toEqual([]);
});

test('a phone call that breaks off a test is not taken for a wrong address', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await show();
  onTestFinished(wakeUp);
  const request = vi.spyOn(window, 'fetch').mockImplementationOnce(async () => {
    fallAsleep(0);
    throw new TypeError('Suspended');
  });
  await enterAddress(demo.url);
  await expect.poll(() => request.mock.results.length).toBeGreaterThan(1); // HTTPS is asked as well, in vain
  await Promise.allSettled(request.mock.results.map(({ value }) => value));
  await expect.element(status).toHaveTextContent(MESSAGES.searching);
  wakeUp();
  await expect.element(status).toHaveTextContent('North Gate found.');
});

test('the recorder whose log-in was accepted is in use, though another one has joined it meanwhile', async () => {
  await find({ recorders: ['northGate'] });
  await userEvent.keyboard(`${operator.username}{Enter}${operator.password}{Enter}`);
  await expect.poll(currentPage).toBe(PageTypes.servers);
  for (const service of ServiceStore.getServices()) {
    const listed = ['1', '2'].map((serverId) => new Server(service, 'Recorder', serverId, false));
    ServiceActions.fetchServersSuccess(service, listed);
  }
  expect(ServerStore.getEnabledServers()).toMatchObject([{ id: '1' }]);
});

test('an address is tested again once there are recorders', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.answer(urls.getServerList, { body: { success: true, list: [] } });
  await show();
  await enterAddress(demo.url);
  await expect.element(status).toHaveTextContent('This web service has no servers yet.');
  await demo.release(urls.getServerList);
  await button('NEXT').click();
  await expect.element(status).toHaveTextContent('North Gate found.');
});

test.each([
  ['gate.example', MESSAGES.duplicateAddress],
  ['gate .example', MESSAGES.validServerAddress],
])('"%s" cannot be tested', async (typed, told) => {
  addService('http://gate.example/');
  await show();
  await enterAddress(typed);
  await expect.element(address).toHaveAccessibleDescription(told);
  await expect.element(button('NEXT')).toBeDisabled();
});

test.each(['CANCEL', 'PLEASE WAIT'])(
  '%s ends a test, whose late answer is not taken for the next one',
  async (name) => {
    const [slow, next] = [await startDemo(), await startDemo({ recorders: ['northGate'] })];
    await slow.hold(urls.getServerList);
    await next.hold(urls.getServerList);
    await show();
    await enterAddress(slow.url);
    await expect.poll(() => countRequests(slow, urls.getServerList)).toBe(1);
    await expect.element(status).toHaveTextContent(MESSAGES.searching);
    await expect.element(address).toBeDisabled();

    await button(name).click();
    await expect.element(address).toHaveFocus();
    const found = new Set<unknown>();
    onTestFinished(UiStateStore.listen(() => found.add(UiStateStore.getFormData(id).serverName)));
    await enterAddress(next.url);
    await slow.release(urls.getServerList);
    await next.release(urls.getServerList);

    await expect.element(status).toHaveTextContent('North Gate found.');
    expect(found).not.toContain('Harbour Depot');
  },
);

test('Enter leads through the form on a phone that still composes the last word', async () => {
  playHabit(composeLastWord);
  await find({ recorders: ['northGate'] });
  await userEvent.keyboard('admin{Enter}gate{Enter}');
  await expect.poll(currentPage).toBe(PageTypes.servers);
});

test('"LOGIN" takes the finger that taps it beside an open keyboard', async () => {
  playHabit(coverPageForField);
  await page.viewport(390, 700);
  await find({ recorders: ['northGate'] });
  await userEvent.keyboard('admin{Enter}gate');
  expect(button('LOGIN').element().getBoundingClientRect().bottom).toBeLessThan(350);
  await finger.tap(button('LOGIN').element());
  await expect.poll(currentPage).toBe(PageTypes.servers);
});

test('another address wipes what was found and typed; the initial one can be tested again afterwards', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await show(<ServerAddForm id={id} initialData={{ url: demo.url }} />);
  await button('NEXT').click();
  await username.fill('admin');
  await password.fill('gate');

  await address.fill('elsewhere.example');
  expect(UiStateStore.getFormData(id)).toMatchObject({ authType: '', password: '', serverList: null });
  await enterAddress(demo.url);
  await expect.element(status).toHaveTextContent('North Gate found.');
});

/** Types the right log-in, and leaves its check waiting for the answer. */
async function beginCheck() {
  const demo = await find({ recorders: ['northGate'] });
  await demo.hold(urls.login);
  await userEvent.keyboard('admin{Enter}gate{Enter}');
  await expect.element(button('PLEASE WAIT')).toBeDisabled();
  return demo;
}

test.each([
  { way: 'Cancel', leave: () => button('Cancel').click(), next: PageTypes.servers },
  { way: 'the menu', leave: () => ApplicationActions.changePage(PageTypes.cameras), next: PageTypes.cameras },
  { way: 'another address', leave: () => address.fill('elsewhere.example'), next: PageTypes.serverAdd },
])('a check that is left by $way adds nothing, and is logged out', async ({ leave, next }) => {
  const demo = await beginCheck();
  await leave();
  await demo.release(urls.login);

  await expect.poll(() => countRequests(demo, urls.logout)).toBe(1);
  expect(added()).toEqual([]);
  expect(currentPage()).toBe(next);
});

test('the log-in that was checked is in the vault before the web service is written down and the page changes', async () => {
  let finishWriting = () => {};
  const put = vi.fn(() => new Promise<void>((resolve) => (finishWriting = resolve)));
  startFakePhone({ credentials: { readAll: async () => ({}), put, remove: async () => {} } });
  onTestFinished(() => localStorage.clear());
  onTestFinished(await openStorage());
  const demo = await beginCheck();
  await password.fill('typed later');
  await demo.release(urls.login);

  await expect.poll(() => put).toHaveBeenCalled();
  expect(localStorage.getItem(CONTAINER_KEY) ?? '').not.toContain(demo.url);
  expect(currentPage()).toBe(PageTypes.serverAdd);

  finishWriting();
  await expect.poll(currentPage).toBe(PageTypes.servers);
  expect(put).toHaveBeenCalledOnce();
  expect(readDocument(CONTAINER_KEY)).toMatchObject({
    service: { services: [{ url: demo.url, serverDefaults: { password: 'gate' } }] },
  });
});

function offerDemo(offered: Partial<typeof OemContent.demo>) {
  const usual = { ...OemContent.demo };
  onTestFinished(() => void Object.assign(OemContent.demo, usual));
  Object.assign(OemContent.demo, offered);
}

test('a developer gets to a demo web service with one tap, until it is added', async () => {
  const [small, larger] = [await startDemo(), await startDemo({ recorders: ['northGate', 'campus'] })];
  offerDemo({ url: small.url, largerUrl: larger.url });
  await show();
  await button('Try a larger demo').click();
  await expect.element(status).toHaveTextContent('2 servers found.');
  await address.fill('');

  addService(larger.url.replace(/\/$/, ''));
  await expect.element(button('Try a larger demo')).not.toBeInTheDocument();
  await button('Try the demo').click();
  await expect.element(status).toHaveTextContent('Harbour Depot found.');
});

test.each<{ form: PageType; offer: string; recorders: RecorderName[]; next: PageType }>([
  { form: PageTypes.serverStartPage, offer: 'Try the demo', recorders: ['depot'], next: PageTypes.live },
  // Of several recorders, none is in use before the user has chosen one.
  {
    form: PageTypes.serverStartPage,
    offer: 'Try the demo',
    recorders: ['depot', 'campus'],
    next: PageTypes.servers,
  },
  {
    form: PageTypes.serverStartPage,
    offer: 'Try a larger demo',
    recorders: ['depot'],
    next: PageTypes.servers,
  },
  { form: PageTypes.serverAdd, offer: 'Try the demo', recorders: ['depot'], next: PageTypes.servers },
])(
  'on $form, "$offer" with $recorders and "LOGIN" lead to $next',
  async ({ form, offer, recorders, next }) => {
    const { url } = await startDemo({ recorders });
    offerDemo(offer === 'Try the demo' ? { url } : { largerUrl: url });
    await show();
    ApplicationActions.changePage(form);
    await button(offer).click();
    await button('LOGIN').click();
    await expect.poll(currentPage).toBe(next);
  },
);

test('the form with glyphs adds a web service without trying the log-in', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await show(<AddServerForm id={id} />);
  await address.fill(demo.url);
  await button('Search').click();
  await username.fill('admin');
  await expect.element(button('Add Server')).toBeDisabled();
  await password.fill('untried');
  await button('Add Server').click();

  await expect.poll(added).toMatchObject([{ serverDefaults: { password: 'untried' } }]);
  expect(await countRequests(demo, urls.login)).toBe(0);
});

test.each([
  { platform: 'Android', width: 390, height: 844, shown: OemContent.productName },
  { platform: 'Android', width: 844, height: 390, shown: '' },
  { platform: 'iOS', width: 844, height: 390, shown: OemContent.productName },
] as const)('in an upright window on $platform, $width by $height, the footer shows "$shown"', (device) => {
  startFakePhone({ device: { platform: device.platform, model: '', version: '' } });
  fakeScreen(device.width, device.height);
  expect(render(<ServerAddFooter />).container.textContent).toBe(device.shown);
});
