import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { STREAM_PASSWORD } from '../../../../../demo/site/depot/ipDevices';
import type { DemoOptions } from '../../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import type { Demo } from '../../../../../test/browser/demo';
import { stopAging, stopTimers } from '../../../../../test/browser/stopTimers';
import type { DeviceConfig } from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import { publish } from '../../core/bus';
import { loadSystem } from '../../systems/loadSystem';
import { logIn } from '../../systems/logIn';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

new StateManager();

const field = (name: string) => page.getByLabelText(name, { exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const rowOf = (address: string | RegExp) => page.getByRole('row', { name: address });
const boxOf = (address: string) => page.getByRole('checkbox', { name: address, exact: true });
const alert = page.getByRole('alertdialog');

/** Devices of the second recorder, whose ids the first one uses as well. */
async function openDevices(prepare?: (demo: Demo) => Promise<void>, options: DemoOptions = {}) {
  const { demo, second } = await startDemoSystems({ recorders: ['depot', 'depot'], ...options });
  await prepare?.(demo);
  const { server } = second;
  await loadSystem(second);
  const shown = await openPage('pageSystemAddIpCameras', second);
  await expect.element(rowOf(/10.20.0.100/)).toBeVisible();
  const changes = async () =>
    (await demo.changes()).map(({ time: _time, recorder, ...change }) => {
      expect(`${recorder}`).toBe(server.id);
      return change;
    });
  return { demo, server, shown, changes, readAgain: () => publish('serverLoaded', server.id, true) };
}

/** What another administrator finds. */
async function findDevice({ server }: Awaited<ReturnType<typeof openDevices>>, address: string) {
  const [devices] = await resultsOf<[DeviceConfig[]]>((callback) =>
    server.configuration.getDevicesConfiguration(callback),
  );
  const device = devices.find(({ hostName }) => hostName === address);
  if (!device) throw new Error(`There is no ${address}.`);
  return device;
}

test('a change of the port sends nothing else, and no password', async () => {
  const { demo, changes } = await openDevices();
  await rowOf(/10.20.0.100/).click();
  await expect.element(field('Password')).toHaveValue('');
  await expect.element(button('Apply')).toBeDisabled();
  await field('Port').fill('8080');
  await button('Apply').click();
  await expect.element(rowOf(/10.20.0.100:8080/)).toHaveTextContent('Connected');
  expect(await changes()).toMatchObject([{ kind: 'device', done: 'changed', fields: { port: 8080 } }]);
  const [request] = (await demo.requests(urls.devices)).filter(({ method }) => method === 'PUT');
  expect(request?.form.map(([name]) => name)).not.toContain('password');
  await expect.element(field('Address')).toHaveValue('');
});

test('the password in an address is never shown, and stays unless it is typed anew', async () => {
  const { changes } = await openDevices();
  await rowOf(/rtsp/).click();
  const masked = 'rtsp://depot:••••••••@10.20.0.140:554/stair';
  await expect.element(field('Address')).toHaveValue(masked);
  await expect.element(field('Port')).toBeDisabled();
  expect(document.documentElement.outerHTML).not.toContain(STREAM_PASSWORD);
  await field('Address').fill(masked.replace('stair', 'attic'));
  await button('Apply').click();
  const host = `rtsp://depot:${STREAM_PASSWORD}@10.20.0.140:554/attic`;
  await expect.poll(changes).toMatchObject([{ fields: { host } }]);
});

test('a new device has the usual log-in of its type, an address of its own, and its password typed twice', async () => {
  const { changes } = await openDevices();
  await button('New').click();
  await expect.element(rowOf('Creating new camera.')).toBeVisible();
  await expect.element(field('Password')).toHaveValue('acme-fogbank');
  const type = page.getByRole('combobox', { name: 'Type' });
  await type.selectOptions('RTSP');
  await expect.element(field('Port')).toBeDisabled();
  await type.selectOptions('Acme');
  await field('Address').fill('10.20.0.101');
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('Please specify a unique address or hostname.');
  await button('OK').click();

  await field('Address').fill('10.20.0.201');
  await field('Password').fill('beacon');
  await expect.element(button('Apply')).toBeDisabled();
  await field('Confirm password').fill('beacon');
  await button('Apply').click();
  await expect.element(rowOf(/10.20.0.201/)).toBeVisible();
  const fields = { type: 'Acme', host: '10.20.0.201', port: 80, user: 'recorder', password: 'beacon' };
  expect(await changes()).toMatchObject([{ kind: 'device', done: 'added', fields }]);
  await expect.element(field('Password')).toHaveValue('');
  await expect.element(rowOf('Creating new camera.')).not.toBeInTheDocument();
});

test.each([
  {
    what: 'refused',
    answer: { body: { success: false, errorText: 'The recorder is busy.' } },
    says: 'The recorder is busy.',
  },
  { what: 'lost', answer: { status: 502 }, says: 'the change may have been saved all the same' },
])('whatever is $what stays in the form, and nowhere else', async ({ answer, says }) => {
  const { demo, changes } = await openDevices();
  const steered = (method: string) => demo.answerOne({ path: urls.devices, method }, answer);
  const close = async (text: string) => {
    await expect.element(alert).toHaveTextContent(text);
    await expect.element(alert).toHaveTextContent(says);
    await button('OK').click();
  };
  await steered('PUT');
  await boxOf('10.20.0.100').click();
  await close('Front Door, 10.20.0.100 Error in saving device.');
  await expect.element(boxOf('10.20.0.100')).toBeChecked();

  await rowOf(/10.20.0.100/).click();
  await field('Address').fill('10.20.0.250');
  await steered('PUT');
  await button('Apply').click();
  await close('Front Door 10.20.0.100 Error in saving device.');
  await expect.element(field('Address')).toHaveValue('10.20.0.250');
  await expect.element(rowOf(/10.20.0.250/)).not.toBeInTheDocument();

  await steered('DELETE');
  await button('Delete').click();
  await button('Yes').click();
  await close('Error in deleting device.');
  await expect.element(field('Address')).toHaveValue('10.20.0.250');
  expect(await changes()).toEqual([]);

  await button('Apply').click();
  await expect.poll(changes).toMatchObject([{ fields: { host: '10.20.0.250' } }]);
});

test('an edit stays while boxes are ticked, and while the page is hidden and others administer', async () => {
  const opened = await openDevices();
  const { changes, shown } = opened;
  await rowOf(/10.20.0.100/).click();
  await field('Username').fill('kim');
  for (const leave of [rowOf(/10.20.0.102/), button('New')]) {
    await leave.click();
    await button('No').click();
  }
  await boxOf('10.20.0.101').click();
  await expect.element(rowOf(/10.20.0.101/)).toHaveTextContent('Not Connected');
  await boxOf('10.20.0.100').click();
  await expect.element(rowOf(/10.20.0.100/)).toHaveTextContent('Not Connected');
  await expect.element(rowOf(/10.20.0.100/)).toHaveAttribute('aria-selected', 'true');

  await button('Delete').click();
  await expect.element(alert).toBeVisible();
  shown.hide();
  await expect.element(alert).not.toBeInTheDocument();
  const device = await findDevice(opened, '10.20.0.100');
  device.port = 8081;
  await answerOf((callback) => device.updateDevice(callback));
  shown.show();
  await expect.element(field('Port')).toHaveValue(8081);
  await expect.element(field('Username')).toHaveValue('kim');
  await button('Apply').click();
  await expect.element(field('Username')).toHaveValue('');
  expect((await changes()).filter(({ kind }) => kind === 'device').map(({ fields }) => fields)).toEqual([
    { enabled: false },
    { enabled: false },
    { port: 8081 },
    { user: 'kim' },
  ]);
});

test('whoever deletes a device reads which one, also after a box in another row', async () => {
  await openDevices();
  await rowOf(/10.20.0.100/).click();
  await boxOf('10.20.0.101').click();
  await button('Delete').click();
  await expect.element(alert).toHaveTextContent('Front Door 10.20.0.100 This will permanently delete');
});

test('a device comes to the place of another one only when the user has read which one that is', async () => {
  const { changes } = await openDevices();
  await rowOf(/10.20.0.100/).click();
  await field('Address').fill('10.20.0.101');
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent(/10.20.0.101 Another device already has this address/);
  await button('No').click();
  expect(await changes()).toEqual([]);
  await field('Port').fill('8080');
  await button('Apply').click();
  await expect.element(rowOf(/10.20.0.101:8080/)).toBeVisible();

  await button('New').click();
  await field('Address').fill('10.20.0.101');
  await field('Port').fill('8080');
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('Please specify a unique address or hostname.');
  await button('OK').click();
  await button('Cancel').click();

  await rowOf(/10.20.0.101:8080/).click();
  await field('Port').fill('80');
  await button('Apply').click();
  await button('Yes').click();
  await expect.poll(changes).toMatchObject([{ fields: { port: 8080 } }, { fields: { port: 80 } }]);

  // Whoever has agreed to that isn't asked again whenever they change something else.
  await rowOf(/10.20.0.101/)
    .first()
    .click();
  await field('Username').fill('kim');
  await button('Apply').click();
  await expect.poll(changes).toHaveLength(3);
});

test('whoever goes on at once has answered already, or hears that a device has lost its new place to another one', async () => {
  const opened = await openDevices();
  const { demo, changes, shown } = opened;
  const other = await findDevice(opened, '10.20.0.101');
  const reading = { path: urls.devices, method: 'GET' };
  await rowOf(/10.20.0.100/).click();
  await field('Address').fill('10.20.0.101');
  await demo.hold(reading);
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('Another device already has this address.');
  await button('No').click();

  await field('Address').fill('10.20.0.250');
  await button('Apply').click();
  shown.hide();
  other.hostName = '10.20.0.250';
  await answerOf((callback) => other.updateDevice(callback));
  await demo.release(reading);
  await expect.element(alert).toHaveTextContent('Front Door 10.20.0.100 Error in saving device.');
  await button('OK').click();
  expect(await changes()).toHaveLength(1);
});

test('a new device gives up its place to whatever is opened before its types have come', async () => {
  const { demo } = await openDevices((prepared) => prepared.hold(urls.deviceTypes));
  await button('New').click();
  await rowOf(/10.20.0.100/).click();
  await field('Username').fill('kim');
  await demo.release(urls.deviceTypes);
  await button('New').click();
  await button('Yes').click();
  await expect.element(rowOf('Creating new camera.')).toBeVisible();
});

test('types of devices that cannot be read are told as that, and not as a change', async () => {
  const { demo } = await openDevices((prepared) => prepared.answer(urls.deviceTypes, { fault: 'drop' }));
  await button('New').click();
  const text = 'The types of IP cameras could not be loaded.';
  await expect.element(alert.getByText(text, { exact: true })).toBeVisible();
  await button('OK').click();
  await demo.answer(urls.deviceTypes);
  await button('New').click();
  await expect.element(rowOf('Creating new camera.')).toBeVisible();
});

test('the browser asks before it closes the client while a device is being switched', async () => {
  const { demo } = await openDevices();
  const isAskedToStay = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const path = { path: urls.devices, method: 'PUT' };
  await demo.hold(path);
  await boxOf('10.20.0.100').click();
  const methods = async () => (await demo.requests(urls.devices)).map(({ method }) => method);
  await expect.poll(methods).toContain('PUT'); // the list may be read again meanwhile
  expect(isAskedToStay()).toBe(true);
  await demo.release(path);
  await expect.poll(isAskedToStay).toBe(false);
  await expect.element(rowOf(/10.20.0.100/)).toHaveTextContent('Not Connected');
});

test('a new device waits in a hidden page, without the password that was typed', async () => {
  const { shown } = await openDevices();
  await button('New').click();
  await field('Address').fill('10.20.0.201');
  await field('Password').fill('beacon');
  await field('Confirm password').fill('beacon');
  shown.hide();
  await expect.element(field('Password')).toHaveValue('');
  shown.show();
  await expect.element(field('Address')).toHaveValue('10.20.0.201');
  await expect.element(rowOf('Creating new camera.')).toHaveAttribute('aria-selected', 'true');
  await expect.element(button('Apply')).toBeDisabled();
  await field('Password').fill('beacon');
  await field('Confirm password').fill('beacon');
  await expect.element(button('Apply')).toBeEnabled();
});

test('a new address is not saved with the old password unless the user has read that theirs was emptied', async () => {
  const { shown, changes } = await openDevices();
  await rowOf(/10.20.0.100/).click();
  await field('Address').fill('10.20.0.250');
  for (const name of ['Password', 'Confirm password']) await field(name).fill('beacon');
  shown.hide();
  shown.show();
  const notice = page.getByText('Please type it again.');
  await expect.element(notice).toBeVisible();
  for (const name of ['Password', 'Confirm password']) await field(name).fill('beacon');
  await expect.element(notice).not.toBeInTheDocument();
  await button('Apply').click();
  await expect.poll(changes).toMatchObject([{ fields: { host: '10.20.0.250', password: 'beacon' } }]);
});

test('an edit outlives a restart of its recorder, and ends once when its device has really gone', async () => {
  const opened = await openDevices();
  const { demo, changes, readAgain } = opened;
  await rowOf(/10.20.0.100/).click();
  await field('Username').fill('kim');
  const path = { path: urls.devices, method: 'GET' };
  await demo.answer(path, { lists: 'empty' });
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('The system does not list this entry at the moment.');
  await button('OK').click();
  await demo.answer(path);
  await button('Apply').click();
  await expect.poll(changes).toMatchObject([{ fields: { user: 'kim' } }]);

  await rowOf(/10.20.0.102/).click();
  await field('Username').click();
  stopTimers();
  await answerOf(async (callback) => (await findDevice(opened, '10.20.0.102')).deleteDevice(callback));
  readAgain();
  await expect
    .poll(() => {
      vi.advanceTimersByTime(1000);
      return alert.query()?.textContent;
    })
    .toContain('This IP camera no longer exists.');
  await button('OK').click();
  await expect.element(button('Delete')).toBeDisabled();
  await expect.element(button('New')).toHaveFocus();

  // What this page deletes is gone although no time passes.
  await rowOf(/10.20.0.101/).click();
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(rowOf(/10.20.0.101/)).not.toBeInTheDocument();
  await expect.element(alert).not.toBeInTheDocument();
});

test('a device that is deleted while the user is asked about its address is not added anew', async () => {
  const opened = await openDevices();
  const { demo, readAgain } = opened;
  await rowOf(/10.20.0.100/).click();
  await field('Address').fill('10.20.0.101');
  await button('Apply').click();
  await expect.element(button('Yes')).toBeVisible();
  stopTimers();
  await answerOf(async (callback) => (await findDevice(opened, '10.20.0.100')).deleteDevice(callback));
  readAgain();
  await expect
    .poll(() => {
      vi.advanceTimersByTime(1000);
      return page.getByText('This IP camera no longer exists.').query();
    })
    .not.toBeNull();
  await button('OK').click();
  await demo.forgetRequests();
  await button('Yes').click();
  readAgain();
  await expect.poll(async () => (await demo.requests(urls.devices)).at(-1)?.endedAt).toBeDefined();
  expect((await demo.requests(urls.devices)).filter(({ method }) => method === 'POST')).toEqual([]);
});

test('devices that could not be switched are named together above the reason that they share', async () => {
  const { demo } = await openDevices();
  const addresses = ['10.20.0.100', '10.20.0.101', '10.20.0.102'];
  const sending = { path: urls.devices, method: 'PUT' };
  await demo.answer(sending, { status: 500 });
  await demo.hold(sending);
  for (const address of addresses) await boxOf(address).click();
  const countSent = async () =>
    (await demo.requests(urls.devices)).filter(({ method }) => method === 'PUT').length;
  await expect.poll(countSent).toBe(addresses.length);
  for (const _address of addresses) await demo.releaseOne(sending);
  await expect
    .element(alert)
    .toHaveTextContent(new RegExp(`${addresses.join('.+')}[^,]* Error in saving device`));
  await button('OK').click();
  await expect.element(alert).not.toBeInTheDocument();
});

test('a change that finds its log-in ended has another one begin, and can be sent then', async () => {
  const { demo, first: system } = await startDemoSystems({ recorders: ['northGate'] });
  const { server } = system;
  await logIn(system, { by: 'password', username: 'admin', password: 'gate' });
  await openPage('pageSystemAddIpCameras', system);
  await page.getByRole('row').nth(1).click();
  await field('Username').fill('kim '); // as it was pasted
  const { sessionId } = server;
  await demo.endSession(sessionId);
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('The IP cameras could not be loaded.');
  await button('OK').click();
  await expect.poll(() => system.loaded && server.sessionId !== sessionId).toBe(true);
  await button('Apply').click();
  await expect.poll(() => demo.changes()).toMatchObject([{ kind: 'device', fields: { user: 'kim' } }]);
});

test('what somebody else changes of a device stays when this page saves or switches it', async () => {
  const opened = await openDevices();
  const { demo, changes } = opened;
  const move = async (address: string) => {
    const device = await findDevice(opened, address);
    device.port = 8081;
    await answerOf((callback) => device.updateDevice(callback));
  };
  await rowOf(/10.20.0.100/).click();
  await field('Username').fill('kim');
  await move('10.20.0.100');
  await button('Apply').click();
  await expect.element(field('Username')).toHaveValue('');
  await move('10.20.0.101');
  await boxOf('10.20.0.101').click();
  const wanted = [{ port: 8081 }, { user: 'kim' }, { port: 8081 }, { enabled: false }];
  const changesOfDevices = async () =>
    (await changes()).filter(({ kind }) => kind === 'device').map(({ fields }) => fields);
  await expect.poll(changesOfDevices).toEqual(wanted);

  // Without knowing what the system holds, nothing is sent.
  const unread = [
    { answer: { status: 500 }, text: 'The IP cameras could not be loaded.' },
    { answer: { lists: 'empty' } as const, text: 'The system does not list this entry at the moment.' },
  ];
  for (const { answer, text } of unread) {
    await demo.answer({ path: urls.devices, method: 'GET' }, answer);
    await boxOf('10.20.0.102').click();
    await expect.element(alert).toHaveTextContent(text);
    await button('OK').click();
    await expect.element(boxOf('10.20.0.102')).toBeChecked();
  }
  expect(await changesOfDevices()).toEqual(wanted);
});

test('a new device whose answer was lost is added once, also if the system lists it late', async () => {
  const { demo, changes } = await openDevices(undefined, { storingTime: 800 });
  await button('New').click();
  await field('Address').fill('10.20.0.201');
  await field('Port').fill('8080');
  await demo.answerOne({ path: urls.devices, method: 'POST' }, { fault: 'cut', isCarriedOut: true });
  await button('Apply').click();
  await button('OK').click();
  await button('Apply').click();
  await expect.element(rowOf(/10.20.0.201:8080/)).toBeVisible();
  await expect.element(rowOf('Creating new camera.')).not.toBeInTheDocument();
  await expect.element(field('Address')).toHaveValue('');
  expect((await changes()).filter(({ done }) => done === 'added')).toHaveLength(1);
});

test('whoever deletes a device is not told that it has gone, also if the answer was lost', async () => {
  const { demo } = await openDevices();
  await rowOf(/10.20.0.101/).click();
  await demo.answerOne({ path: urls.devices, method: 'DELETE' }, { fault: 'cut', isCarriedOut: true });
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(alert).toHaveTextContent('the change may have been saved all the same');
  await button('OK').click();
  await expect.element(rowOf(/10.20.0.101/)).not.toBeInTheDocument();
  await expect.element(button('Delete')).toBeDisabled();
  await expect.element(alert).not.toBeInTheDocument();
});

test('a device stays switched off, moved and deleted while older lists come', async () => {
  const { demo, readAgain } = await openDevices(undefined, { storingTime: 60_000 });
  stopAging(); // else several old lists in a row would be believed
  await boxOf('10.20.0.100').click();
  await expect.element(rowOf(/10.20.0.100/)).toHaveTextContent('Not Connected');
  await rowOf(/10.20.0.101/).click();
  await field('Port').fill('8081');
  await button('Apply').click();
  await expect.element(rowOf(/10.20.0.101:8081/)).toBeVisible();
  await rowOf(/10.20.0.102/).click();
  await button('Delete').click();
  await button('Yes').click();
  await expect.element(rowOf(/10.20.0.102/)).not.toBeInTheDocument();
  await demo.forgetRequests();
  readAgain();
  await expect.poll(async () => (await demo.requests(urls.devices)).at(-1)?.endedAt).toBeDefined();
  await expect.element(rowOf(/10.20.0.100/)).toHaveTextContent('Not Connected');
  await expect.element(rowOf(/10.20.0.101:8081/)).toBeVisible();
  await expect.element(rowOf(/10.20.0.102/)).not.toBeInTheDocument();
});
