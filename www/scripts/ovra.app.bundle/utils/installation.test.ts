/*
 * Plays starts of a phone whose stored ids may be its own or may have come with the backup of
 * another one. A start loads the documents into the stores and then has the installation
 * identified; a token confirmed afterwards settles what the mark in the cache leaves open. The
 * tests change the cache, local storage or the token between two starts, and compare the ids left
 * in the stores. The last two also look at what a web service has heard by then.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { connectSite, nextTurn } from '../../../../test/browser/connectedSite';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { stopClock } from '../../../../test/browser/stopClock';
import { urls } from '../../api-v2/head/urls';
import { farewellsHeard } from '../actions/farewells';
import PushNotificationsActions from '../actions/PushNotificationsActions';
import ServiceActions from '../actions/ServiceActions';
import VideoPushActions from '../actions/VideoPushActions';
import type { FakePhone } from '../host/fake/FakePhone';
import PushNotificationsStore from '../stores/PushNotificationsStore';
import VideoPushStore from '../stores/VideoPushStore';
import {
  confirmInstallation,
  INSTALLATION_KEY,
  identifyInstallation,
  untilInstallationKnown,
} from './installation';
import './managers/logouts';

/**
 * The client, the subscriptions and the service in some tests are tied together by the service
 * key.
 */
const CLIENT = { serviceKey: 'k3', address: 'http://site.example/', id: 'client 1' };
const DOCUMENTS = {
  push: {
    subscriptions: [
      { key: 'siren', type: 'eventMonitoring', serviceKey: 'k3', ownerKey: 'k3/2/' },
      { key: 'gate', type: 'eventMonitoring', serviceKey: 'k3', ownerKey: 'k3/2/', isEnding: true },
    ],
    clientIds: [CLIENT],
    leftClients: [{ address: 'http://left.example/', id: 'client 2' }],
  },
  display: { name: 'Wall', receive: true, guid: 'display 1' },
};

/** A start that finds what is stored. */
function start(client = CLIENT): void {
  // The stores are filled before the identification begins, since that may have the same ids
  // forgotten.
  PushNotificationsActions.loadStorageData({ ...DOCUMENTS.push, clientIds: [client] });
  VideoPushActions.loadStorageData(DOCUMENTS.display);
  identifyInstallation();
}

/** A phone that has been in use under the token "mine". */
async function startUsedPhone(): Promise<FakePhone> {
  const phone = startFakePhone();
  onTestFinished(() => {
    forgetRun();
    localStorage.clear();
  });
  start();
  // The first start found no mark, took the ids for its own and wrote a mark to the cache. Now the
  // digest of "mine" is stored beside it, which later starts compare with.
  await confirmInstallation('mine');
  return phone;
}

/**
 * Puts the ids of both stores into one object, so that a single comparison shows what was kept and
 * what was forgotten.
 */
const listIds = () => {
  const { subscriptions, ...clients } = PushNotificationsStore.toStorageData();
  return { ...clients, wishes: subscriptions, guid: VideoPushStore.getGuid() };
};

const { subscriptions: wishes, clientIds, leftClients } = DOCUMENTS.push;
const OWN = { clientIds, leftClients, wishes, guid: DOCUMENTS.display.guid };
/** What the user wants stays, and what was to end ends on the other phone. */
const NONE = { clientIds: [], leftClients: [], wishes: wishes.slice(0, 1), guid: '' };

const emptyCache = ({ files }: FakePhone) => files.clear();
const forgetMark = () => localStorage.removeItem(INSTALLATION_KEY);

// In the first row the mark in the cache matches, so the token doesn't matter. In the second the
// mark is gone, but the digest of "mine" does match. In the third local storage has no mark, which
// counts as an earlier version. Only in the last do both mark and token fail, and the ids go.
test.each([
  { what: 'has another token', token: 'newer', ids: OWN },
  { what: 'has emptied its cache', change: emptyCache, token: 'mine', ids: OWN },
  { what: 'has the first version that knows of marks', change: forgetMark, token: 'newer', ids: OWN },
  { what: 'was set up from the backup of another one', change: emptyCache, token: 'newer', ids: NONE },
])('a phone that $what has the ids that are its own', async ({ change, token, ids }) => {
  const phone = await startUsedPhone();
  change?.(phone);
  start();
  await confirmInstallation(token);
  expect(listIds()).toEqual(ids);
  expect(VideoPushStore.getName()).toBe('Wall');

  start(); // from now on, it is known by its mark
  await untilInstallationKnown();
  // `start` has loaded the ids anew, also where they were forgotten before. They stay without a
  // token, because the last run left the same mark in both places.
  expect(listIds()).toEqual(OWN);
});

test('a phone without a token is another one after some seconds', async () => {
  const phone = await startUsedPhone();
  emptyCache(phone);
  stopClock();
  start();
  await expect
    .poll(() => {
      // The wait of ten seconds for a token begins only after the cache has been read, so time
      // passes in small steps, round by round, until it is over.
      vi.advanceTimersByTime(1000);
      return listIds();
    })
    .toEqual(NONE);
});

test('until a phone knows that the ids are its own, nobody is told to forget them', async () => {
  const phone = await startUsedPhone();
  const demo = await startDemo();
  const service = addService(demo.url);
  emptyCache(phone);
  // The client gets the key and address of the demo service, or its deletion would concern no
  // stored id.
  start({ ...CLIENT, serviceKey: service.slug, address: service.hostUrl });
  ServiceActions.deleteService(service);
  await farewellsHeard();
  await confirmInstallation('newer');
  // Deleted while the ids were in doubt, the service hears nothing then, and nothing later either:
  // with the token "newer" the ids turned out to be those of another phone.
  expect(await demo.requests(urls.pushNotification)).toEqual([]);
  expect(listIds()).toEqual(NONE);
});

test('no phone is a display under an id that may be that of another one', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  emptyCache(await startUsedPhone());
  start();
  // Loaded only after `start`, so that what this module sets going meets a phone whose ids are
  // still in doubt.
  await import('../monitors/videoPush/checkMessages');
  await nextTurn();
  await confirmInstallation('newer');
  const listGuids = async () => (await demo.displays()).map(({ guid }) => guid);
  await expect.poll(listGuids).toHaveLength(1);
  // The stored "display 1" was given up with the token "newer", so the one display must bear the
  // id that the store has now.
  expect(await listGuids()).toEqual([VideoPushStore.getGuid()]);
});
