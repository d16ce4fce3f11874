/*
 * Changes something at a web service while the application is not looking, and checks what the
 * application knows and sends once it has come back. The site is connected first, then the demo
 * gets other answers, and then a pause, a network event, a restart or an action of the user
 * follows. Stores show what has been learnt, and the recorded requests show what was asked for it.
 */
import { expect, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  failCheck,
  getStates,
  goOnline,
  logInsOf,
  pauseAndResume,
  type Site,
} from '../../../../../test/browser/lostConnections';
import { renameWarehouse } from '../../../../../test/browser/renameWarehouse';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { PageTypes } from '../../libs/PageTypes';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { createLogin } from '../../utils/steps/createLogin';

test('no password leaves for another web service at the same address, though nobody has noticed the new network', async () => {
  const { demo, takeRequests } = await connectSite();
  const gate = serverNamed('North Gate');
  // Id, name and log-in flag are those of the known recorder; only the address and the serial tell
  // that it is another one.
  const other = { id: gate.id, name: gate.name, login: true, address: '10.0.0.9', serial: 'OTHER-1' };
  await demo.answer('serverlist.web', { body: { success: true, list: [other] } });
  // Only the clock moves on: neither a pause nor a network event is reported, so the log-in itself
  // has to come upon the stranger.
  vi.advanceTimersByTime(11_000);
  ServerActions.performLogin(...createLogin(gate));
  await calmDown();
  expect(logInsOf(await takeRequests())).toEqual([]);
  expect(getStates()).toEqual([ConnectionTypes.connectionFailed]);
});

test.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
])(
  'after $what, a recorder without a log-in has the name that it was given meanwhile',
  async ({ comeBack }) => {
    const site = await connectSite({ recorders: ['warehouse'] }, { useCredentials: false });
    await renameWarehouse(site.demo, 'Long Store');
    vi.advanceTimersByTime(5000);
    await comeBack(site);
    await expect.poll(() => ServerStore.getServers().map(({ name }) => name)).toEqual(['Long Store']);
  },
);

test.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
  {
    what: 'its restart',
    // The restart is played as lost sessions and a failed check, without a pause or a network
    // event.
    async comeBack({ demo }: Site) {
      await demo.endSessions();
      await failCheck();
    },
  },
])(
  'after $what, a web service is asked what it is by now, until all of it has come',
  async ({ comeBack }) => {
    const site = await connectSite();
    const { demo, service } = site;
    const relay = 'http://relay.example:8080';
    const getKnown = () => [
      ServiceStore.getVersion(service)?.toString(),
      ServiceStore.getServiceFCMCapability(service),
      ServiceStore.getAddresses(service)?.relay?.hostname,
    ];
    const before = getKnown();
    await demo.setVersion('25.02.0.0');
    await demo.refuseFcm(true);
    await demo.setAddresses({ relay });
    // The version is not among the failing calls, so it can be learnt while addresses and
    // capability cannot.
    for (const path of [KZWEB2.urls.serviceInfo, KZWEB2.urls.addresses])
      await demo.answer(path, { status: 500 });

    await comeBack(site);
    // Of the three known values only the first is new. The other two, kept by slice(1), stay as
    // they were before, since a failed call must not wipe what is known.
    await expect.poll(getKnown).toEqual(['25.02.0.0', ...before.slice(1)]);
    await calmDown();
    expect([getServiceStatus(service), ...getStates()]).toEqual(['connected', ConnectionTypes.connected]);

    for (const path of [KZWEB2.urls.serviceInfo, KZWEB2.urls.addresses]) await demo.release(path);
    ApplicationActions.changePage(PageTypes.pushNotifyRules);
    await expect.poll(getKnown).toEqual(['25.02.0.0', false, 'relay.example']);
  },
);

test('a web service that never tells its addresses is asked for them alone, and not connected anew', async () => {
  const { demo, takeRequests } = await connectSite();
  await demo.answer(KZWEB2.urls.addresses, { status: 403 });
  goOnline();
  await calmDown();
  // Takes away what the return of the network has caused, so that the checks below see only what
  // the page change sets off.
  await takeRequests();
  ApplicationActions.changePage(PageTypes.pushNotifyRules);
  await expect.poll(() => demo.requests(KZWEB2.urls.addresses)).toHaveLength(1);
  await calmDown();
  // Connecting anew would ask for the version, so its absence shows that the missing addresses
  // were asked for on their own.
  expect(await takeRequests()).not.toContain('GET version.web');
});
