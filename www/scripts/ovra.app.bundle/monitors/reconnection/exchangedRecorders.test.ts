import { expect, test } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import type { Demo } from '../../../../../test/browser/demo';
import { getStates, LOGIN, logInsOf, pauseAndResume } from '../../../../../test/browser/lostConnections';
import * as KZWEB2 from '../../../api-v2';
import { ConnectionTypes } from '../../types/ConnectionTypes';

const { urls } = KZWEB2;
const { connected, connectionFailed, loginRequired } = ConnectionTypes;

/** Has other recorders listed in the place of some, as after an exchange, or by another site that is set up alike. */
async function exchange(demo: Demo, ...names: readonly string[]): Promise<void> {
  const reply = await fetch(demo.url + urls.getServerList);
  const { list, ...rest }: { list: { name: string; serial: string }[] } = await reply.json();
  const changed = list.map((each) =>
    names.includes(each.name) ? { ...each, serial: `${each.serial}-new` } : each,
  );
  await demo.answer(urls.getServerList, { body: { ...rest, list: changed } });
}

test.each([
  {
    what: 'a site that has exchanged one of three recorders is logged in to as before',
    recorders: ['northGate', 'boathouse', 'fieldStation'],
    exchanged: ['North Gate'],
    logIns: [LOGIN, LOGIN, LOGIN],
    states: [connected, connected, connected],
  },
  {
    what: 'no password goes to a site that is set up alike, and shares one of three recorders',
    recorders: ['northGate', 'boathouse', 'fieldStation'],
    exchanged: ['North Gate', 'Boathouse'],
    logIns: [],
    states: [connectionFailed, connectionFailed, connectionFailed],
  },
  {
    what: 'where one of two recorders is another one, only the other gets its password',
    recorders: ['northGate', 'boathouse'],
    exchanged: ['North Gate'],
    logIns: [LOGIN],
    states: [loginRequired, connected],
  },
] as const)('$what', async ({ recorders, exchanged, logIns, states }) => {
  const site = await connectSite({ recorders });
  await exchange(site.demo, ...exchanged);
  await site.takeRequests();
  await pauseAndResume(site);
  await calmDown();
  expect(logInsOf(await site.takeRequests())).toEqual(logIns);
  expect(getStates()).toEqual(states);
});
