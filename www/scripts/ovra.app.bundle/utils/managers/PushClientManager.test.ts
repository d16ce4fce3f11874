/*
 * Runs the push manager against a demo web service and checks what that ends up holding for each
 * device: its links and the recorders of its rules. The usual way in is start(), which connects
 * the site, makes a manager and registers the device; a test then ticks and unticks through the
 * actions and polls the web service, as the requests run on their own. State lives in the shared
 * stores, so the next start of the app is played by recycling a store and loading what it had
 * stored. The last two groups have one web service added twice, and two web services with the same
 * recorder.
 */
import { steadyNow } from '@brinmoor/chain';
import { describe, expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { pauseAndResume } from '../../../../../test/browser/lostConnections';
import { auth, operator, serverDefaults } from '../../../../../test/browser/operator';
import { watchLog } from '../../../../../test/browser/watchLog';
import * as KZWEB2 from '../../../api-v2';
import AnalyticActions from '../../actions/AnalyticActions';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { farewellsHeard } from '../../actions/farewells';
import { noteListTime } from '../../actions/listings';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import type { Subscription } from '../../libs/push/Subscription';
import { saveLogin } from '../../pages/servers/login/saveLogin';
import AnalyticStore from '../../stores/AnalyticStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import errorTexts from '../../types/PushNotificationTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import type { StoredDocument } from '../../types/StoredDocument';
import { getAnalyticRuleKey } from '../../types/StoreUtils';
import { PushClientManager } from './PushClientManager';

const { urls } = KZWEB2;
/**
 * start() and restart() hand over this same token, so a next start is still the same device to the
 * web service. The test of a new token spreads it and changes the id.
 */
const registration = { id: 'token 1', type: KZWEB2.PushNotificationClientType.FCM };

/** Links of the depot. */
const siren = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';
const motion = '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4';

/**
 * Looks the link up at the moment of the call, so the profiles of its recorder have to be listed
 * by then. It throws, as a test that goes on with nothing ticked could pass for the wrong reason.
 */
const link = (guid: string) => {
  const found = EventMonitoringStore.getLink(guid);
  if (!found) throw new Error('There is no such link.');
  return new EventMonitorSubscription(found, guid);
};

/**
 * Takes the first rule found for that recorder. In the lists given to expectClients a rule of
 * North Gate shows as 1 and one of Harbour Depot as 2.
 */
const ruleOf = (recorder: string) => {
  const found = AnalyticStore.getAnalyticRules().find(({ server }) => server?.name === recorder);
  if (!found) throw new Error('There is no such rule.');
  return new AnalyticSubscription(found, getAnalyticRuleKey(found));
};

const { addSubscription, removeSubscription, setDeviceRegistration, loadStorageData } =
  PushNotificationsActions;
/**
 * Doesn't wait for the requests, so several ticks are under way together. A test that needs them
 * done has to poll, with expectClients or isAllActive.
 */
const add = (...subscriptions: readonly Subscription[]) =>
  subscriptions.forEach((each) => void addSubscription(each));
/**
 * Is true as well when nothing is ticked, so it tells something only while there are
 * subscriptions.
 */
const isAllActive = () =>
  Object.values(PushNotificationsStore.getState().subscriptions).every((each) => each.getActive());

function getServer(name: string): KZWEB2.Server {
  const server = ServerStore.getServers().find((each) => each.name === name);
  if (!server) throw new Error(`There is no ${name}.`);
  return server;
}

async function start(options: Parameters<typeof connectSite>[0] = {}) {
  const site = await connectSite({ recorders: ['depot', 'northGate'], ...options });
  const server = getServer('Harbour Depot'); // which is open to all, and refuses a name that it doesn't know
  const login = { username: '', password: '', loginType: ServerLoginTypes.none };
  // The log-in is replaced while the recorder is off, after what the switch has set going has run
  // out, so that it connects with the new one from the start.
  ServerActions.disableServer(server);
  await calmDown();
  ServerActions.updateServerSettings({ server, ...login });
  ServerActions.enableServer(server);
  // ruleOf() looks rules up at once and throws if there is none, so the lists of both recorders
  // have to be in before a test begins.
  await expect.poll(AnalyticStore.getAnalyticRules).toHaveLength(5);
  await calmDown();
  const manager = new PushClientManager();
  // The stores outlive a test, so a manager that went on following them would act on the changes
  // of the next one too.
  onTestFinished(() => manager.cleanup());
  setDeviceRegistration(registration);
  const { demo } = site;
  /** What the web service sends notifications of: each device with its links, and the recorders of its rules. */
  const getClients = async () =>
    (await demo.pushClients()).map(({ token, links, rules }) => [
      token,
      ...links.toSorted(),
      ...rules.map(({ recorder }) => recorder),
    ]);
  // Takes one list per device, and none when no device may be left. Links are sorted, so motion
  // comes before siren, but rules stay in the order in which the web service has them: 2, 1 and 1,
  // 2 are different results. Polling passes at the first match, so a test that expects no change
  // has to calm down before it asks.
  const expectClients = (...clients: (string | number)[][]) => expect.poll(getClients).toEqual(clients);
  // Here a POST registers the device, a PUT changes its token and a DELETE ends it. Ticks of links
  // go to another path and aren't counted.
  const countRequests = async (method: string) =>
    (await demo.requests(urls.pushNotification)).filter((request) => request.method === method).length;
  return { ...site, expectClients, countRequests };
}

/** The next start, up to where the web service has listed its recorders. */
function restart(service: KZWEB2.Service): void {
  // The document has to be taken before the store is recycled. The other stores keep their
  // recorders and rules; a test announces the lists again one by one, and so decides what is in
  // reach after the start.
  const document = PushNotificationsStore.toStorageData();
  appFlux.recycle('PushNotificationsStore');
  loadStorageData(document);
  setDeviceRegistration(registration);
  ServiceActions.fetchServersSuccess(service, ServerStore.getServers());
}

test('a device is registered once for all that is ticked, and no longer than that', async () => {
  const { expectClients, countRequests } = await start();
  const [first, second, rule] = [link(motion), link(siren), ruleOf('North Gate')];
  add(first, second, rule);
  // Unticked while its tick may still be under way, siren must not turn up at the web service
  // afterwards.
  removeSubscription(second);
  await expectClients(['token 1', motion, 1]);
  await expect.poll(isAllActive).toBe(true);
  removeSubscription(first);
  add(second);
  await expectClients(['token 1', siren, 1]);
  removeSubscription(second);
  removeSubscription(rule);
  await expectClients();
  // The rule stays ticked while the links are swapped, so the device always has something to be
  // registered for, and its first registration lasts until the end.
  expect(await countRequests('POST')).toBe(1);
  await expect
    .poll(PushNotificationsStore.toStorageData)
    .toEqual({ subscriptions: [], clientIds: [], leftClients: [] });
});

// The first case refuses the device itself. The second registers it and refuses the link, which is
// why the two leave different error texts.
test.each([
  { path: urls.pushNotification, text: errorTexts.register },
  { path: urls.eventMonitoringPush, text: errorTexts.subscribe },
])('a new tick that $path refuses is taken back, and can be set again', async ({ path, text }) => {
  const { demo, expectClients } = await start();
  const readLog = await watchLog('Push Notifications');
  await demo.answer(path, { body: { success: false, errorText: 'Too many devices' } });
  const tick = link(siren);
  add(tick);
  await expect.poll(PushNotificationsStore.getErrors).toBe(text);
  // Asked once, without polling: by the time the error shows, the tick must have been taken back
  // already.
  expect(PushNotificationsStore.getEventMonitorSubscriptions()).toEqual([]);
  expect(await readLog()).toContainEqual(expect.stringContaining('Too many devices'));
  await demo.release(path);
  // The same object is ticked again, so a refusal must leave nothing in it that stops a second
  // try.
  add(tick);
  await expectClients(['token 1', siren]);
});

test('stored subscriptions come back once each, and one that is refused is tried after the next log-in', async () => {
  const { demo, service, expectClients } = await start();
  const wanted = ruleOf('North Gate').id;
  // siren is in here twice, to show that a stored duplicate is merged.
  const entries = [siren, motion, siren].map((key) => ({ key, type: 'eventMonitoring' }));
  const document = {
    subscriptions: [
      ...entries,
      { key: wanted, type: 'analyticRule' },
      { key: 'gone', type: 'eventMonitoring' },
    ],
    clientIds: [{ id: 'forgotten', serviceKey: service.slug }],
  };
  const listKeys = () => JSON.stringify(PushNotificationsStore.toStorageData().subscriptions);
  await demo.answer(urls.pushNotification, { body: { success: false } });
  loadStorageData(document);
  ServiceActions.fetchServersSuccess(service, ServerStore.getServers());
  for (const server of ServerStore.getServers()) {
    EventMonitoringActions.fetchProfiles(server);
    AnalyticActions.fetchAnalyticRules(server);
  }
  await expect.poll(PushNotificationsStore.getErrors).toBe(errorTexts.register);
  // The three are siren, motion and the rule. Unlike a new tick, a stored subscription stays when
  // it is refused; the key gone matches no link and so doesn't become active.
  await expect.poll(PushNotificationsStore.getActiveSubscriptions).toHaveLength(3);
  // Splitting at a quoted key gives one part more than the key occurs, so two parts mean exactly
  // once. That holds for siren, which was loaded twice, and for gone, which is kept although
  // nothing matches it.
  for (const key of [siren, motion, wanted, 'gone']) expect(listKeys().split(`"${key}"`)).toHaveLength(2);

  await demo.release(urls.pushNotification);
  // Two of the three belong to Harbour Depot, yet the log-in at North Gate brings them too: the
  // device is registered with the web service, which both recorders share.
  ServerActions.performLoginSuccess(getServer('North Gate'), ServerLoginTypes.explicit);
  await expectClients(['token 1', motion, siren, 1]);
});

test('who unticks all that is in reach after a start is still notified of what is out of reach', async () => {
  const { service, expectClients } = await start();
  add(ruleOf('North Gate'), ruleOf('Harbour Depot'));
  await expectClients(['token 1', 1, 2]);
  restart(service);

  // Each round lists the rules of one recorder and unticks what that brings into reach. After the
  // first, rule 2 is gone and 1 must stay, although its own list hasn't come since the start. The
  // second round unticks that, and the device goes with it.
  for (const { name, left } of [
    { name: 'Harbour Depot', left: [['token 1', 1]] },
    { name: 'North Gate', left: [] },
  ]) {
    AnalyticActions.fetchAnalyticRules(getServer(name));
    await expect.poll(PushNotificationsStore.getActiveSubscriptions).toHaveLength(1);
    for (const each of PushNotificationsStore.getAnalyticSubscriptions()) removeSubscription(each);
    await expect.poll(() => PushNotificationsStore.getState().ending).toEqual({});
    // In the first round the right result could be there for a moment before a late request ends
    // the device as well, so everything has to settle first.
    await calmDown();
    await expectClients(...left);
  }
});

test('a device stays registered for no recorder that was out of reach when it was switched off', async () => {
  const { service, expectClients, countRequests } = await start();
  add(ruleOf('North Gate'));
  await expectClients(['token 1', 1]);
  restart(service);
  ServerActions.performLoginSuccess(getServer('Harbour Depot'), ServerLoginTypes.none);
  // The first POST came with the tick, the second comes with this log-in, while the one rule is
  // still out of reach. Waiting for it makes sure that the device is registered anew before North
  // Gate is switched off.
  await expect.poll(() => countRequests('POST')).toBe(2);
  ServerActions.disableServer(getServer('North Gate'));
  await expectClients();
});

test('a device stays registered for a rule that is missing after a start only until that is known to be deleted', async () => {
  const { service, expectClients } = await start();
  add(ruleOf('North Gate'));
  await expectClients(['token 1', 1]);
  restart(service);
  const server = getServer('North Gate');
  // An empty list alone is no proof that the rule was deleted. Even with the log-in that follows,
  // the device has to stay registered.
  AnalyticActions.fetchAnalyticRulesSuccess(server, []);
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  await calmDown();
  await expectClients(['token 1', 1]);
  // The same empty list counts once its time is noted as a minute from now, which is later than
  // anything else in this test.
  noteListTime(server, AnalyticActions.fetchAnalyticRules, steadyNow() + 60_000);
  await expectClients();
});

test('what the user has ended and no web service has heard of is stored, and in no backup', () => {
  const [wanted, ended] = [
    { key: siren, type: 'eventMonitoring' },
    { key: motion, type: 'eventMonitoring' },
  ];
  // There is no manager in this test and the entries name no web service, so nothing can carry out
  // the end of the second one; it has to wait in the stored document.
  loadStorageData({ subscriptions: [wanted, { ...ended, isEnding: true }] });
  // Empties the shared store again, as this test doesn't go through start().
  onTestFinished(() => void loadStorageData({}));
  const { toStorageData, toExportData } = PushNotificationsStore;
  expect(toStorageData().subscriptions).toMatchObject([wanted, { ...ended, isEnding: true }]);
  // toMatchObject compares the length of arrays too, so this one entry also proves that the ended
  // one is left out of the export.
  expect(toExportData()).toMatchObject({ subscriptions: [wanted] });
});

test('a web service that has forgotten the device is told everything anew after the next log-in', async () => {
  const { demo, expectClients } = await start();
  add(link(siren), ruleOf('Harbour Depot'));
  await expectClients(['token 1', siren, 2]);
  await demo.forgetClients();
  // Nothing is ticked at North Gate. Its log-in is still the occasion to register the device
  // again, with the link and the rule of the other recorder.
  ServerActions.performLoginSuccess(getServer('North Gate'), ServerLoginTypes.explicit);
  await expectClients(['token 1', siren, 2]);
});

test('one of the recorders that log in anew is enough to register the device again', async () => {
  const { expectClients, countRequests } = await start();
  add(link(siren), ruleOf('North Gate'));
  await expectClients(['token 1', siren, 1]);
  for (const name of ['North Gate', 'Harbour Depot']) {
    ServerActions.performLoginSuccess(getServer(name), ServerLoginTypes.explicit);
    // The first log-in takes the count from 1 to 2. In the second round this passes at once, and
    // it is the calm after it that gives a needless third registration time to show.
    await expect.poll(() => countRequests('POST')).toBe(2);
    await calmDown();
  }
  expect(await countRequests('POST')).toBe(2);
});

test('a web service that has forgotten the device meanwhile takes what is ticked and unticked all the same', async () => {
  const { demo, expectClients } = await start();
  const [first, second] = [link(siren), link(motion)];
  add(first, ruleOf('Harbour Depot'));
  await expectClients(['token 1', siren, 2]);
  await demo.forgetClients();
  // No log-in comes between, so the tick itself has to find out that its id is no longer known,
  // and bring back siren and the rule along with motion.
  add(second);
  await expectClients(['token 1', motion, siren, 2]);
  await demo.forgetClients();
  // The device has to be registered again here too, but without the link that is being unticked.
  removeSubscription(first);
  await expectClients(['token 1', motion, 2]);
  expect(PushNotificationsStore.getErrors()).toBe('');
});

test('what is ticked just before the phone is put aside is not lost with its request', async () => {
  const { demo, phone, expectClients } = await start();
  await demo.answer(urls.eventMonitoringPush, { fault: 'cut' });
  const tick = link(siren);
  // The pause comes before the tick, so that the request breaks off while the phone is put aside.
  // Such a failure must not take the tick back, as a refusal does.
  phone.pause();
  add(tick);
  // A tick that hasn't been sent yet may not be pending either, so a request must have arrived as
  // well before this counts as a failure.
  const hasFailed = async () => (await demo.requests(urls.eventMonitoringPush)).length > 0 && !tick.pending;
  await expect.poll(hasFailed).toBe(true);
  await demo.release(urls.eventMonitoringPush);
  phone.resume();
  ServerActions.performLoginSuccess(getServer('North Gate'), ServerLoginTypes.explicit);
  await expectClients(['token 1', siren]);
  expect(PushNotificationsStore.getErrors()).toBe('');
});

// If the web service takes the PUT, the first registration goes on with the new token. If it
// refuses, the device is registered once more, which makes two.
test.each([
  { answer: 'taken', isRefused: false, registrations: 1 },
  { answer: 'refused', isRefused: true, registrations: 2 },
])('a new token that is $answer gets all that the old one got', async ({ isRefused, registrations }) => {
  const { demo, expectClients, countRequests } = await start();
  add(link(siren), link(motion));
  await expectClients(['token 1', motion, siren]);
  const update = { path: urls.pushNotification, method: 'PUT' };
  // The refusal is limited to PUT, as the POST that has to follow goes to the same path.
  if (isRefused) await demo.answer(update, { body: { success: false } });
  setDeviceRegistration({ ...registration, id: 'token 2' });
  // Handing over the same token twice must not send a second PUT.
  setDeviceRegistration({ ...registration, id: 'token 2' });
  await expectClients(['token 2', motion, siren]);
  expect(await countRequests('POST')).toBe(registrations);
  expect(await countRequests('PUT')).toBe(1);
});

test('a recorder that is switched off takes along what it has sent, and brings it back', async () => {
  const { expectClients } = await start();
  add(link(siren), link(motion), ruleOf('Harbour Depot'), ruleOf('North Gate'));
  await expectClients(['token 1', motion, siren, 2, 1]);
  ServerActions.disableServer(getServer('Harbour Depot'));
  await expectClients(['token 1', 1]);
  await calmDown();
  ServerActions.enableServer(getServer('Harbour Depot'));
  // The rule of North Gate stayed at the web service all the while and the other one was added
  // after it, so the order is now 1, 2 instead of 2, 1.
  await expectClients(['token 1', motion, siren, 1, 2]);
});

test('whoever logs in to a recorder under another name is told nothing that the user before has ticked', async () => {
  const { expectClients } = await start();
  add(link(siren), ruleOf('Harbour Depot'), ruleOf('North Gate'));
  await expectClients(['token 1', siren, 2, 1]);
  const login = { ...operator, passthrough: false };
  await saveLogin(getServer('North Gate'), { ...login, username: 'anybody' });
  await expectClients(['token 1', siren, 2]);
  // Ticks are kept for the name under which they were set: back under the first one, the rule
  // returns without being ticked again.
  await saveLogin(getServer('North Gate'), login);
  await expectClients(['token 1', siren, 2, 1]);
  await saveLogin(getServer('Harbour Depot'), { ...login, username: 'anybody' });
  await expectClients(['token 1', 1]);
  expect(PushNotificationsStore.getErrors()).toBe('');
});

test('a web service that is deleted takes along what was saved for its recorder, which was switched off', async () => {
  const { service, expectClients } = await start();
  add(link(siren), ruleOf('Harbour Depot'));
  await expectClients(['token 1', siren, 2]);
  ServerActions.disableServer(getServer('Harbour Depot'));
  await expectClients();
  // The web service has dropped both, but the phone keeps them, as the recorder may be switched on
  // again. They go for good only with the web service.
  expect(PushNotificationsStore.toStorageData().subscriptions).toHaveLength(2);
  ServiceActions.deleteService(service);
  expect(PushNotificationsStore.toStorageData().subscriptions).toEqual([]);
});

test.each([
  { what: 'switched off', leave: ServiceActions.disableService },
  { what: 'deleted', leave: ServiceActions.deleteService },
  { what: 'left by a reset', leave: () => ApplicationActions.resetAllData() },
])('a web service that is $what hears it before the log-in ends, in one request', async ({ leave }) => {
  const { demo, service, expectClients } = await start({ serviceLogin: 'qdm' });
  add(link(siren), link(motion), ruleOf('North Gate'));
  await expectClients(['token 1', motion, siren, 1]);
  // Leaves only the requests of the farewell to be looked at below.
  await demo.forgetRequests();
  leave(service);
  await farewellsHeard();
  await expectClients();
  const requests = await demo.requests();
  // Takes in every path that has push in it, not just the one for devices, so that a request for a
  // single link or rule would show up beside the one DELETE.
  const ends = requests.filter(({ path }) => /push/.test(path));
  expect(ends.map(({ method }) => method)).toEqual(['DELETE']);
  expect(PushNotificationsStore.getState()).toMatchObject({ clients: {}, subscriptions: {}, ending: {} });
});

test('a web service that was out of reach when it was deleted ends all when it is added again', async () => {
  const { demo, service, expectClients } = await start();
  add(link(siren), ruleOf('North Gate'));
  await expectClients(['token 1', siren, 1]);
  await demo.setOffline(true);
  ServiceActions.deleteService(service);
  await farewellsHeard();
  await expectClients(['token 1', siren, 1]);
  const [left] = PushNotificationsStore.getState().leftClients;
  // The same device left at another address. Adding the first web service must end only what
  // belongs to its own address, so this entry has to outlast the test.
  const namesake = { ...left, address: 'http://elsewhere.example' };
  loadStorageData({ leftClients: [left, namesake] }); // as the next start does
  await demo.setOffline(false);
  addService(demo.url, { auth, serverDefaults });
  await expectClients();
  await expect.poll(PushNotificationsStore.toStorageData).toMatchObject({ leftClients: [namesake] });
});

test.each([
  { what: 'deleted', leave: ServiceActions.deleteService },
  { what: 'switched off', leave: ServiceActions.disableService },
  { what: 'left by a reset', leave: () => ApplicationActions.resetAllData() },
])('a web service that was out of reach when it was $what ends all once it is back', async ({ leave }) => {
  const site = await start();
  const { demo, service, expectClients } = site;
  add(link(siren), ruleOf('North Gate'));
  await expectClients(['token 1', siren, 1]);
  await demo.setOffline(true);
  leave(service);
  await farewellsHeard();
  // Coming back to the app is an occasion to try again. The web service is still offline, so this
  // try fails, and what is left to end must not be forgotten over it.
  await pauseAndResume(site);
  await calmDown();
  // Going through text shows that the stored document alone holds enough to end the registration
  // later.
  loadStorageData(JSON.parse(JSON.stringify(PushNotificationsStore.toStorageData()))); // as the next start does
  await demo.setOffline(false);
  // Being within reach again changes nothing by itself; the next resume is what sends the end.
  await expectClients(['token 1', siren, 1]);
  await pauseAndResume(site);
  await expectClients();
  await expect.poll(PushNotificationsStore.toStorageData).toMatchObject({ leftClients: [] });
});

test('a web service that refuses to end what it sends is asked again only when the user adds it again', async () => {
  const site = await start();
  const { demo, service, expectClients } = site;
  add(link(siren));
  await expectClients(['token 1', siren]);
  await demo.setOffline(true);
  ServiceActions.deleteService(service);
  await farewellsHeard();
  await demo.setOffline(false);
  const path = urls.pushNotification;
  // Now the web service can be reached but says no, which differs from being offline: it has
  // answered, so asking at each resume would be pointless.
  await demo.answer({ path, method: 'DELETE' }, { body: { success: false } });
  await demo.forgetRequests();
  await pauseAndResume(site);
  await expect.poll(PushNotificationsStore.getForsakenClients).toEqual([]);
  // The first resume has used up the one try, so this one must send nothing.
  await pauseAndResume(site);
  await calmDown();
  expect((await demo.requests(path)).map(({ method }) => method)).toEqual(['DELETE']);
  // The entry is kept all the same, for the day the user adds the web service again.
  expect(PushNotificationsStore.getState().leftClients).toHaveLength(1);
});

test('a web service that was out of reach when a backup was restored notifies only of what that holds', async () => {
  const { demo, service, expectClients } = await start();
  const kept = ruleOf('North Gate');
  add(link(siren), kept);
  await expectClients(['token 1', siren, 1]);
  await demo.setOffline(true);
  ApplicationActions.resetAllData();
  // The backup holds the rule and not the link. It names its web service by slug, which is why
  // that is added below with the same one.
  const subscriptions = [{ key: kept.id, type: kept.type, serviceKey: service.slug }];
  ApplicationActions.applyRestoreData({ [PushNotificationsStore.storageKey]: { subscriptions } });
  await farewellsHeard();
  await demo.setOffline(false);
  addService(demo.url, { slug: service.slug, auth, serverDefaults });
  // The rule was never ended there and stays, while siren, which the web service couldn't be told
  // of, has to go.
  await expectClients(['token 1', 1]);
});

test('a subscription follows its profile to another name, and ends under that', async () => {
  const { demo, expectClients } = await start();
  add(link(siren), link(motion));
  await expectClients(['token 1', motion, siren]);
  const depot = getServer('Harbour Depot');
  await demo.changeItem(depot.id, 'profiles', 'Night Watch', { name: 'Late Watch' });
  EventMonitoringActions.fetchProfiles(depot);
  // The untick below must find the new name in the store, since the web service no longer knows
  // the old one.
  await expect.poll(() => EventMonitoringStore.getProfile('Late Watch')).toBeDefined();
  // This is siren, as it was ticked first, so motion is what remains.
  const [first] = PushNotificationsStore.getEventMonitorSubscriptions();
  if (first) removeSubscription(first);
  await expectClients(['token 1', motion]);
  expect(PushNotificationsStore.getErrors()).toBe('');
});

test('a web service that a backup brings back is asked under its new log-in', async () => {
  const { demo, service, expectClients } = await start({ serviceLogin: 'qdm' });
  add(ruleOf('North Gate'));
  await expectClients(['token 1', 1]);
  ApplicationActions.resetAllData();
  await farewellsHeard();
  await expectClients();
  // It has the slug of before but another log-in than the one it was started with, so nothing kept
  // from the old log-in may be used for it.
  addService(demo.url, { slug: service.slug, auth, serverDefaults });
  await expect.poll(AnalyticStore.getAnalyticRules).not.toHaveLength(0);
  add(ruleOf('North Gate'));
  await expectClients(['token 1', 1]);
});

test('an id that is granted after its web service was switched off ends there', async () => {
  const { demo, service, expectClients } = await start();
  // Holds back the answer to the registration: the web service already has the device, still
  // without its link, while the phone doesn't know its id.
  await demo.seizeOne({ path: urls.pushNotification, method: 'POST' });
  add(link(siren));
  await expectClients(['token 1']);
  // At this moment there is no id that could be ended. It arrives with the answer released below,
  // and has to be given back then.
  ServiceActions.disableService(service);
  await demo.release({ path: urls.pushNotification, method: 'POST' });
  await expectClients();
});

describe('a web service that was added twice', () => {
  /** Ticks two rules at the first entry, and one of them at the second. */
  async function startTwice() {
    const site = await start();
    add(ruleOf('Harbour Depot'), ruleOf('North Gate'));
    await site.expectClients(['token 1', 2, 1]);
    const again = addService(site.demo.url, { auth, serverDefaults });
    // Both entries list the same recorders under the same names, so the rule is told apart by the
    // service object and not by name as in ruleOf().
    const findRule = () => AnalyticStore.getAnalyticRules().find(({ server }) => server?.service === again);
    await expect.poll(findRule).toBeDefined();
    await calmDown();
    const rule = findRule();
    if (rule) add(new AnalyticSubscription(rule, getAnalyticRuleKey(rule)));
    await expect.poll(isAllActive).toBe(true);
    return { ...site, again };
  }

  test.each([
    { end: 'deleted', leave: ServiceActions.deleteService },
    { end: 'switched off', leave: ServiceActions.disableService },
    {
      end: 'unticked',
      // Unticks what belongs to the given entry and leaves the same rule ticked at the other.
      leave: (service: KZWEB2.Service) => {
        const all = PushNotificationsStore.getAnalyticSubscriptions();
        for (const each of all) if (each.service === service) removeSubscription(each);
      },
    },
  ])('goes on with the rules of one entry when the other is $end', async ({ leave }) => {
    const { service, expectClients } = await startTwice();
    leave(service);
    await farewellsHeard();
    await expect.poll(() => PushNotificationsStore.getState().ending).toEqual({});
    await calmDown();
    // The first entry had ticked 2 and 1, the second only 1. So 2 goes, and 1 must stay although
    // the first entry has ended it for its part.
    await expectClients(['token 1', 1]);
  });

  test('hears by the entry that stays of one that was out of reach when it was deleted', async () => {
    const { service, again, expectClients } = await startTwice();
    // Names under .invalid are reserved and don't resolve, so the farewell of this entry can't
    // arrive while the other entry still reaches the same web service.
    service.hostUrl = 'http://before.invalid/';
    service.setUrl(service.hostUrl);
    ServiceActions.deleteService(service);
    await farewellsHeard();
    await expectClients(['token 1', 2, 1]);
    // Hearing from the entry that stays is the occasion to end what the deleted one has left: 2
    // goes, and 1 is still wanted here.
    ServiceActions.fetchServers(again);
    await expectClients(['token 1', 1]);
    await expect.poll(PushNotificationsStore.toStorageData).toMatchObject({ leftClients: [] });
  });
});

describe('a link whose recorder two web services have', () => {
  // Both web services have a recorder of this name, so getServer() could return that of either
  // one.
  const depotOf = (service: KZWEB2.Service): KZWEB2.Server => {
    const depot = ServerStore.getServersForService(service).find(({ name }) => name === 'Harbour Depot');
    if (!depot) throw new Error('The web service has no such recorder.');
    return depot;
  };

  /** Gives a way to expect which of the two notify. */
  async function startTwo(kind: 'able' | 'refusing' | 'without FCM' = 'able') {
    const site = await start();
    site.phone.shell.device = { platform: 'Android', model: '', version: '14' };
    const login = { ...serverDefaults, useCredentials: false };
    const demo = await startDemo({ recorders: ['depot'] });
    // What the second web service refuses is set before it is added, so that the phone meets it
    // like this from the first contact.
    if (kind === 'refusing') await demo.answer(urls.eventMonitoringPush, { body: { success: false } });
    await demo.refuseFcm(kind === 'without FCM');
    const second = addService(demo.url, { auth, serverDefaults: login });
    add(link(siren));
    await site.expectClients(['token 1', siren]);
    // Without a second source there would be nowhere to go on, so the tests wait until both web
    // services have listed the link.
    await expect.poll(() => EventMonitoringStore.getLinkSources(siren)).toHaveLength(2);
    await calmDown();
    // Gives the first web service and then the second, each true if some device there has the
    // link: true, false means that only the first one notifies.
    const getNotifiers = async () => {
      const clients = await Promise.all([site.demo, demo].map((each) => each.pushClients()));
      return clients.map((each) => each.some(({ links }) => links.includes(siren)));
    };
    const expectNotifiers = (...notifiers: boolean[]) => expect.poll(getNotifiers).toEqual(notifiers);
    /** Starts anew, with the lists of one web service after those of the other. */
    const startAgain = async (document: StoredDocument, ...services: readonly KZWEB2.Service[]) => {
      // Links are forgotten along with the subscriptions, so after this start they come only from
      // the web services given here, in that order. One that isn't given counts as out of reach.
      appFlux.recycle('PushNotificationsStore', 'EventMonitoringStore');
      loadStorageData(document);
      setDeviceRegistration(registration);
      for (const each of services) {
        const servers = ServerStore.getServersForService(each);
        ServiceActions.fetchServersSuccess(each, servers);
        servers.forEach((server) => void EventMonitoringActions.fetchProfiles(server));
        await calmDown();
      }
    };
    return { ...site, second, other: demo, expectNotifiers, startAgain };
  }

  test.each([
    { what: 'switched off', leave: ServerActions.disableServer },
    { what: 'listed no longer', leave: ServerActions.dropServer },
    { what: 'deleted', leave: ({ service }: KZWEB2.Server) => ServiceActions.deleteService(service) },
  ])('goes on at the other one when it is $what at the first', async ({ leave }) => {
    const { service, expectNotifiers } = await startTwo();
    leave(depotOf(service));
    await expectNotifiers(false, true);
    expect(PushNotificationsStore.getErrors()).toBe('');
  });

  test('stays with its own after a start in which the other is there first', async () => {
    const { service, second, expectNotifiers, startAgain } = await startTwo();
    // Only the second lists the link now, but the stored subscription names the first, and that
    // must be enough to keep it from moving.
    await startAgain(PushNotificationsStore.toStorageData(), second);
    await expectNotifiers(true, false);
    await startAgain(PushNotificationsStore.toStorageData(), second, service);
    await expectNotifiers(true, false);
    expect(PushNotificationsStore.getEventMonitorSubscriptions()).toMatchObject([{ service }]);
  });

  test('of which an earlier version has stored no web service comes from one that reaches this phone', async () => {
    const { service, second, startAgain } = await startTwo('without FCM');
    // The entry names no web service, so one has to be chosen. The second can't reach this phone
    // and is passed over, even though it is the only one there.
    await startAgain({ subscriptions: [{ key: siren, type: 'eventMonitoring' }] }, second);
    expect(PushNotificationsStore.getEventMonitorSubscriptions()).toEqual([]);
    await startAgain(PushNotificationsStore.toStorageData(), second, service);
    expect(PushNotificationsStore.getEventMonitorSubscriptions()).toMatchObject([{ service }]);
  });

  test('goes on at the other one as soon as that reaches this phone', async () => {
    const { service, second, other, expectNotifiers } = await startTwo('without FCM');
    ServerActions.disableServer(depotOf(service));
    await expectNotifiers(false, false);
    await other.refuseFcm(false);
    // The phone doesn't learn by itself that the web service has changed; it has to ask again.
    ServiceActions.fetchFCMCapability(second);
    await expectNotifiers(false, true);
  });

  test('goes on at the other one after a start in which the first lists its recorder no longer', async () => {
    const { service, second, expectNotifiers, startAgain } = await startTwo();
    // Taken before the recorder is dropped, so that the document still has the subscription at the
    // first web service and the change is met only after the start.
    const document = PushNotificationsStore.toStorageData();
    appFlux.recycle('PushNotificationsStore');
    ServerActions.dropServer(depotOf(service));
    await startAgain(document, service, second);
    // The first still has the link from before the start and hasn't been told, so for now both
    // notify.
    await expectNotifiers(true, true);
    ServiceActions.fetchServers(service); // has it again, and would notify of it
    await expectNotifiers(false, true);
  });

  test.each([
    {
      what: 'the recorder',
      leave: (service: KZWEB2.Service) => ServerActions.disableServer(depotOf(service)),
      untilBack: [true, true], // nobody could tell the first one
      comeBack: (service: KZWEB2.Service) => {
        ServerActions.enableServer(depotOf(service));
        ServiceActions.fetchServers(service);
      },
    },
    {
      what: 'the web service',
      leave: ServiceActions.disableService,
      untilBack: [false, true],
      comeBack: ServiceActions.enableService,
    },
  ])('goes on at the other one when $what, out of reach since the start, is switched off', async (change) => {
    const { service, second, expectNotifiers, startAgain } = await startTwo();
    await startAgain(PushNotificationsStore.toStorageData(), second);
    change.leave(service);
    await expectNotifiers(...change.untilBack);
    // One more start while the first is still out of reach: that something is left to end there
    // must have been stored, or the link would notify twice once it is back.
    await startAgain(PushNotificationsStore.toStorageData(), second);
    change.comeBack(service);
    await expectNotifiers(false, true);
  });

  const switchOff = async (service: KZWEB2.Service) => {
    const depot = depotOf(service);
    ServerActions.disableServer(depot);
    await calmDown();
    return () => ServerActions.enableServer(depot);
  };
  const changeLogin = async (service: KZWEB2.Service) => {
    ServiceActions.disableService(service);
    // The log-in changes while the web service is off, so that it comes back with the new one. The
    // caller decides when, by the function returned.
    ServiceActions.setUserData({ service, userData: { defaultPassword: 'new' } });
    return () => ServiceActions.enableService(service);
  };
  test.each([
    { other: 'without FCM', what: 'the recorder is switched off for a while', leave: switchOff, error: '' },
    { other: 'without FCM', what: 'the first gets a new log-in', leave: changeLogin, error: '' },
    {
      other: 'refusing',
      what: 'the recorder is switched off for a while',
      leave: switchOff,
      error: errorTexts.subscribe,
    },
  ] as const)('comes back from another one that is $other when $what', async ({ other, leave, error }) => {
    const { service, expectNotifiers } = await startTwo(other);
    const comeBack = await leave(service);
    await expectNotifiers(false, false);
    // A web service that can't reach the phone is no reason for an error. One that could and
    // refuses the link leaves its text.
    await expect.poll(PushNotificationsStore.getErrors).toBe(error);
    comeBack();
    await expectNotifiers(true, false);
    await calmDown();
    // The failed move must not have changed the owner for good: the subscription belongs to the
    // first again, once everything has settled.
    expect(PushNotificationsStore.getEventMonitorSubscriptions()).toMatchObject([{ service }]);
  });
});
