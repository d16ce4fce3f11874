/*
 * Describes edits of the page of devices: another user name, another address, and switching a
 * device on or off. Each picks a device from what the recorder lists at that moment and names it
 * by its id as text. Page and recorder are compared as sorted addresses, with a second entry for
 * each device that is on.
 */
import type { Locator } from 'playwright';
import { pick } from '../../../demo/pictures/dice';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type Ask, apply, type Chance, type Edit } from './Edit';

type Device = { id: number; host: string; port: number; enabled: boolean };

/** Those that are built into the recorder have no address, and no row. */
const listDevices = async (ask: Ask) =>
  (await ask<{ devices: Device[] }>(urls.devices)).devices.filter(({ host }) => host);

/** Any but that of the camera whose own page is edited, too. */
async function choose({ dice, ask }: Chance): Promise<Device> {
  const [first, ...others] = (await listDevices(ask)).filter(({ id }) => id !== cameraIds.frontDoor);
  if (!first) throw new Error('There is no device.');
  return pick(dice, 20, [first, ...others]);
}

const rowOf = (form: Locator, id: string) => form.locator(`tr[data-device-id="${id}"]`);

/** Opens any device, and gives its id. */
async function openAny(form: Locator, chance: Chance): Promise<string> {
  const id = `${(await choose(chance)).id}`;
  // Clicks the second cell, which holds the address, because a click on the checkbox of the row
  // would switch the device.
  await rowOf(form, id).locator('td').nth(1).click();
  return id;
}

/** Passwords in addresses are hidden. */
const describe = ({ host, port }: Device) =>
  host.replace(/:[^:@/]+@/, ':••••••••@') + (port && port !== 80 ? `:${port}` : '');

const devicesPage = {
  page: 'pageSystemAddIpCameras',
  path: urls.devices,
  method: 'PUT' as const,
  send: apply,
  // A row with address A that is checked and a row B that isn't give "A", "A is on" and "B". So a
  // wrong checkbox shows up as well as a wrong address.
  readShown: async (form: Locator) => {
    const read = (rows: string) => form.locator(`tbody ${rows} td:nth-child(2)`).allTextContents();
    const enabled = await read('tr:has(input:checked)');
    const all = await read('tr');
    return [...all, ...enabled.map((address) => `${address} is on`)].map((text) => text.trim()).sort();
  },
  // Uses describe to write addresses as the page does, with hidden passwords and without port 80,
  // or the lists would never match.
  readHeld: async (ask: Ask) => {
    const devices = await listDevices(ask);
    const enabled = devices.filter(({ enabled }) => enabled);
    return [...devices.map(describe), ...enabled.map((device) => `${describe(device)} is on`)].sort();
  },
};

export const deviceEdits: readonly [Edit, ...Edit[]] = [
  {
    ...devicesPage,
    fill: async (form, chance) => {
      const id = await openAny(form, chance);
      const user = `recorder ${chance.number}`;
      await form.locator('input.username').fill(user);
      return { kind: 'device', id, done: 'changed', fields: { user } };
    },
  },
  {
    ...devicesPage,
    fill: async (form, chance) => {
      const id = await openAny(form, chance);
      const host = `10.30.0.${chance.number}`;
      await form.locator('input.address').fill(host);
      return { kind: 'device', id, done: 'changed', fields: { host } };
    },
  },
  {
    ...devicesPage,
    // Changes nothing in the form, since the click in send is the whole edit. The expected state
    // is the opposite of the one just read from the recorder.
    fill: async (_form, chance) => {
      const { id, enabled } = await choose(chance);
      return { kind: 'device', id: `${id}`, done: 'changed', fields: { enabled: !enabled } };
    },
    // Takes the id from what fill has returned, so that the row clicked is that of the device
    // chosen there.
    send: (form, { id }) => rowOf(form, id).locator('input').click(),
  },
];
