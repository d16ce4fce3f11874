/*
 * Checks when openNotification opens the event of a tapped notification, and for which recorders
 * it waits. Most tests build the state by hand: connect makes a recorder usable, list gives it a
 * side of a link, and tap opens the notification, which needs the link to be listed already. From
 * then on openNotification looks again whenever the stores change or its timer runs out, and
 * getOpened reads what has arrived in EventMonitoringStore. One test goes through a whole start of
 * the application instead, and the last one opens a rule's event, which ends up in AnalyticStore.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import AnalyticActions from '../../actions/AnalyticActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import AnalyticStore from '../../stores/AnalyticStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import HistoryStore from '../../stores/HistoryStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getAnalyticRuleKey } from '../../types/StoreUtils';
import { openNotification } from './openNotification';

const { SoftTrigger } = KZWEB2.EventMonitorLinkSourceTypes;
const { Video, Sound } = KZWEB2.EventMonitorLinkTargetTypes;

/** A link of the depot that calls up a view. */
const SIREN = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';

beforeEach(forgetRun);

/** A recorder that is in use, on a site of its own, after start-up. */
function connect(url: string): KZWEB2.Server {
  // Until start-up is complete, openNotification doesn't even look for the event.
  StartupActions.completeStartup();
  const { server } = listRecorder(addService(url));
  ServerActions.enableServer(server);
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  // The recorder has cameras 1 and 2 and no others, which matters to tests that link to a camera
  // by its number.
  ServerActions.fetchCamerasSuccess(
    server,
    [1, 2].map((id) => new KZWEB2.Camera(server, id, 0, `Camera ${id}`, false, false, true)),
  );
  return server;
}

/** Has a recorder list the profile "Night", with its own side of the one link. */
function list(server: KZWEB2.Server, side: { source?: number; target?: [type: number, value: string] }) {
  // Recorders that list the link share its guid and the source id "5", but each passes only the
  // side it knows. A side that is left out has no type, and a target then has no value either.
  const { sessionId, service } = server;
  const profile = new KZWEB2.EventMonitorProfile(service, 'Night', 0, '', true);
  const source = new KZWEB2.EventMonitorLinkSource(sessionId, '5', side.source);
  const [type, value] = side.target ?? [];
  const target = new KZWEB2.EventMonitorLinkTarget(sessionId, value, type);
  profile.events = [new KZWEB2.EventMonitorLink(service, profile, 'link', source, target)];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
}

/** Taps the notification of the link, to which the user has subscribed. */
function tap() {
  // The link has to be listed by now, as the subscription is made from it.
  const link = EventMonitoringStore.getLink('link');
  if (!link) throw new Error('Some recorder has listed the link.');
  const subscription = new EventMonitorSubscription(link, link.guid);
  subscription.setActive(true);
  PushNotificationsActions.addSubscription(subscription);
  // The time is now, so the event isn't taken for one of long ago, which would be offered on a
  // card instead of being opened.
  const message = { title: '', text: '', arrivedAt: undefined, time: new Date() };
  openNotification({ ...message, kind: 'link', guid: 'link', sourceId: '5', extraId: '' });
}

/**
 * The targets of the events that have been opened, such as ['2'] for camera 2. It stays empty
 * while the notification waits.
 */
const getOpened = () =>
  EventMonitoringStore.getReceivedEvents().map(({ event }) => event.eventLink?.target?.value);

test('a tapped notification waits for the recorder that has its camera, and for no other site', async () => {
  const [own, other, slow] = ['one', 'two', 'three'].map((name) => connect(`http://${name}.test/`));
  if (!own || !other || !slow) throw new Error('There are three.');
  // This one goes on refreshing to the end of the test. The event opens all the same, because only
  // the recorders at the two ends of the link are waited for.
  ServiceActions.setRefreshing(slow.service, true);
  // Only the source is known so far, so there is nothing to show yet.
  list(own, { source: SoftTrigger });
  tap();
  await nextTurn();
  expect(getOpened()).toEqual([]);
  // Now both sides become known, but the recorder of the target is still refreshing, and that
  // alone holds the event back.
  ServiceActions.setRefreshing(other.service, true);
  list(other, { target: [Video, '2'] });
  await nextTurn();
  expect(getOpened()).toEqual([]);
  ServiceActions.setRefreshing(other.service, false);
  await expect.poll(getOpened).toEqual(['2']);
});

test('an event whose camera is on a silent recorder is not lost', async () => {
  // Has to come before the tap, which sets the timer that the test then moves on.
  stopTimers();
  const [own, silent] = ['one', 'two'].map((name) => connect(`http://${name}.test/`));
  if (!own || !silent) throw new Error('There are two.');
  list(own, { source: SoftTrigger });
  // Camera 9 is not among the cameras that connect lists, so the event never counts as ready.
  list(silent, { target: [Video, '9'] });
  tap();
  // The patience here is 30 seconds: after 20 nothing is opened, and after 10 more the event is
  // shown although its camera is still out of reach.
  vi.advanceTimersByTime(20_000);
  expect(getOpened()).toEqual([]);
  vi.advanceTimersByTime(10_000);
  expect(getOpened()).toEqual(['9']);
});

test('a notification that starts the application waits for no other site that has fallen silent', async () => {
  const phone = startFakePhone();
  const [silent, own] = await Promise.all([startDemo({ recorders: ['northGate'] }), startDemo()]);
  // The login of this site stays unanswered, so its recorder doesn't get connected while the other
  // one does.
  await silent.hold(urls.login);
  // The notification is there before the application runs, as when a tap on it starts the
  // application.
  phone.push.notify({ additionalData: { guid: SIREN } });
  await startApplication({
    ...withServices({ url: silent.url, serverDefaults }, { url: own.url }),
    [PushNotificationsStore.storageKey]: { subscriptions: [{ key: SIREN, type: 'eventMonitoring' }] },
  });
  await expect.poll(getOpened).toEqual(['Gates and Yard']);
});

test('a tapped notification of a sound plays it, and its profile counts as used', async () => {
  const phone = startFakePhone();
  const server = connect('http://one.test/');
  list(server, { source: SoftTrigger, target: [Sound, 'Chime.wav'] });
  tap();
  await expect.poll(getOpened).toEqual(['Chime.wav']);
  // Exactly once: the opening is ended before the event is shown, so later changes of the stores
  // don't play the sound again.
  expect(phone.filePlayers).toMatchObject([{ plays: 1 }]);
  expect(HistoryStore.recentlyUsedItems('eventMonitorProfile')).toMatchObject([{ name: 'Night' }]);
});

test('a notification names the recorder of its rule by the id that it keeps, whatever the session', async () => {
  const server = connect('http://one.test/');
  const rule = new KZWEB2.AnalyticRule(server, 1, 2, null, 'Person in the yard');
  AnalyticActions.fetchAnalyticRulesSuccess(server, [rule]);
  PushNotificationsActions.addSubscription(new AnalyticSubscription(rule, getAnalyticRuleKey(rule)));
  // The notification carries the recorder's own id and no session id, so the rule has to be found
  // by that.
  openNotification({
    ...{ kind: 'rule', title: '', text: '', arrivedAt: undefined, time: new Date() },
    ...{ name: rule.name, ruleId: rule.id, serverId: server.id, metadata: [], sourceType: 0 },
  });
  // The very rule object that was listed, not just one that looks the same.
  await expect.poll(() => AnalyticStore.getActiveEvent()?.rule).toBe(rule);
});
