/*
 * Runs the application in a browser with a fake phone and demo sites, and checks what becomes of
 * the notifications that the phone hands over: which page opens, which card or question is shown,
 * and how the user's own steps change that. Subscriptions are made either through the running
 * application, by subscribe(), or written into its storage before it starts, by open(). Tests that
 * need a late list hold it on the demo, act, and release it, which brings about the awaited cases
 * of findEvent. Results are polled for, and some checks that nothing has happened let a turn pass
 * first.
 */
import { describe, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { urls } from '../../../api-v2/head/urls';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import VideoPushActions from '../../actions/VideoPushActions';
import type { FakePhone } from '../../host/fake/FakePhone';
import type { PushedNotification } from '../../host/phoneShell';
import { PageTypes } from '../../libs/PageTypes';
import { AnalyticSubscription } from '../../libs/push/AnalyticSubscription';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import AnalyticStore from '../../stores/AnalyticStore';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import VideoPushStore from '../../stores/VideoPushStore';
import { Camera } from '../../types/Camera';
import { PTZControlDirections } from '../../types/PtzTypes';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { getSubscriptionKey } from '../../types/StoreUtils';

/**
 * The id that the demo's triggers take, and also the server id within subscription keys and card
 * topics.
 */
const DEPOT = 2;
const SIREN = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';
const PERSON_IN_THE_YARD = 1;

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const getShownLink = () => EventMonitoringStore.getActiveEvent('picture')?.eventLink?.guid;
const getNotices = () => ApplicationStore.getState().inAppNotifications.map(({ topic }) => topic);

/** What the push network brings to the phone, in the order in which it comes. */
function listenFor(demo: Demo, { push }: FakePhone): PushedNotification[] {
  const received: PushedNotification[] = [];
  // Only the first match is replaced, so http becomes ws and https becomes wss. The demo's URL has
  // to end with a slash, as none is added here.
  const socket = new WebSocket(`${demo.url.replace('http', 'ws')}pushNetwork?token=${push.token}`);
  socket.onmessage = ({ data }: MessageEvent<string>) => received.push(JSON.parse(data));
  onTestFinished(() => socket.close());
  return received;
}

/** As the plug-in hands it over while the user is looking at the application. */
const inFront = (notification: PushedNotification): PushedNotification => ({
  ...notification,
  additionalData: { ...Object(notification.additionalData), foreground: true },
});

/** An application that is notified of a link and of a rule, with one notification of each. */
async function subscribe() {
  // The phone comes first: listening needs its token, and listenToPushNetwork looks for the push
  // bridge just once, when it is called, and does nothing without one.
  const phone = startFakePhone();
  const demo = await startDemo();
  const received = listenFor(demo, phone);
  const application = await startApplication(withServices({ url: demo.url }));
  const { eventMonitoring, analyticRule } = PushNotificationTypes;
  const getLink = () => EventMonitoringStore.getLink(SIREN);
  const getRule = () => AnalyticStore.getAnalyticRules().find(({ id }) => id === PERSON_IN_THE_YARD);
  // The subscriptions are built from the listed link and rule themselves, so both lists must have
  // come.
  await expect.poll(getLink).toBeDefined();
  await expect.poll(getRule).toBeDefined();
  const [link, rule] = [getLink(), getRule()];
  if (!link || !rule) throw new Error('The lists have gone.');
  PushNotificationsActions.addSubscription(
    new EventMonitorSubscription(link, getSubscriptionKey(link, eventMonitoring)),
  );
  PushNotificationsActions.addSubscription(
    new AnalyticSubscription(rule, getSubscriptionKey(rule, analyticRule)),
  );
  // Waits until the demo knows what this device has subscribed to. An event triggered earlier
  // might notify nobody, and the poll for two notifications would run out.
  await expect.poll(() => demo.pushClients()).toMatchObject([{ links: [SIREN], rules: [{ id: 1 }] }]);
  await demo.triggerLink(DEPOT, SIREN);
  await demo.triggerRule(DEPOT, PERSON_IN_THE_YARD);
  await expect.poll(() => received).toHaveLength(2);
  // The link was triggered first, so its notification is expected first. The empty defaults only
  // satisfy the type checker, since two entries have just been awaited.
  const [ofLink = {}, ofRule = {}] = received;
  return { phone, demo, application, ofLink, ofRule };
}

test('a notification opens its event, be it by waking the application up or by starting it', async () => {
  const { phone, application, ofLink, ofRule } = await subscribe();
  phone.pause();
  phone.push.notify(ofRule);
  // Gives the page a chance to change, so that the next check means something: a notification that
  // comes during a pause has to wait for the resume.
  await nextTurn();
  expect(getPage()).not.toBe(PageTypes.analyticRuleEvent);
  phone.resume();
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
  expect(AnalyticStore.getActiveEvent()?.rule.name).toBe('Person in the yard');

  // Not awaited yet, so that the notification arrives while the application is still starting.
  const restart = application.restart();
  phone.push.notify(ofLink);
  await restart;
  await expect.poll(getShownLink).toBe(SIREN);
  expect(getPage()).toBe(PageTypes.live);
  expect(EventMonitoringStore.getReceivedEvents()).toHaveLength(1);

  phone.push.notify(ofLink);
  // Nothing is subscribed to under rule 99, so findRuleEvent has no candidates, finds no rule and
  // answers 'unknown', which the user has to be told.
  phone.push.notify({ ...ofRule, additionalData: { ...Object(ofRule.additionalData), rule_id: 99 } });
  await expect.element(page.getByText('This event could not be opened.')).toBeVisible();
});

test.each([
  {
    what: 'has gone to another page',
    turn: () => ApplicationActions.changePage(PageTypes.cameras),
    page: PageTypes.cameras,
  },
  {
    what: 'steers a camera',
    turn: () => CameraActions.ptzMove({ camera: new Camera(), direction: PTZControlDirections.left }),
    page: PageTypes.live,
  },
])('a user who $what meanwhile stays there', async ({ turn, page: chosen }) => {
  const { phone, demo, application, ofRule } = await subscribe();
  // Without its list the rule can't be found, so findCandidate answers 'awaited' and the opening
  // stays pending while the user does something else.
  await demo.hold(urls.analyticRules);
  const restart = application.restart();
  phone.push.notify(ofRule);
  await restart;
  await expect.poll(getPage).toBe(PageTypes.live);
  turn();
  await demo.release(urls.analyticRules);
  // Now that the rules are listed, only the user's own step can keep the event from opening.
  // Without this poll and the turn after it, the check could pass merely by coming too early.
  await expect.poll(() => AnalyticStore.getAnalyticRules()).not.toHaveLength(0);
  await nextTurn();
  expect([getPage(), AnalyticStore.getActiveEvent()]).toEqual([chosen, undefined]);
});

test('a view that others send meanwhile is no reason to forget a tapped notification', async () => {
  const { phone, demo, application, ofRule } = await subscribe();
  VideoPushActions.setReceivingEnabled(true);
  await demo.hold(urls.analyticRules);
  const restart = application.restart();
  phone.push.notify(ofRule);
  await restart;
  await expect.poll(getPage).toBe(PageTypes.live);
  const items = [{ slot: 0, id: cameraIds.frontDoor, server: DEPOT, type: 1 }];
  // The view is sent to this device by its GUID, so the demo must have a display listed before
  // anything is pushed.
  await expect.poll(() => demo.displays()).not.toEqual([]);
  await demo.pushTo(VideoPushStore.getGuid(), { type: 1, sender: 'Gate', content: { layout: 1, items } });
  // The page has changed here too, but not by the user's choice, so the pending notification must
  // still open once its list comes.
  await expect.poll(getPage).toBe(PageTypes.videoPush);
  await demo.release(urls.analyticRules);
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
});

test('an opened notification waits for no list but its own', async () => {
  const { phone, demo, application, ofRule } = await subscribe();
  // These are never released in this test. If the opening waited for one of them, the poll below
  // would run out.
  for (const path of [urls.tours, urls.eventMonitoring, urls.groups]) await demo.hold(path);
  const restart = application.restart();
  phone.push.notify(ofRule);
  await restart;
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
});

test('while the application is in front, a notification asks first', async () => {
  const { phone, ofLink, ofRule } = await subscribe();
  phone.push.notify(inFront(ofLink));
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect.poll(getShownLink).toBe(SIREN);

  phone.push.notify(inFront(ofRule));
  // The topic is made of server id, rule id and name. That it stands alone also shows that the
  // link's card went away when its button was tapped.
  await expect.poll(getNotices).toEqual([`${DEPOT}/${PERSON_IN_THE_YARD}/Person in the yard`]);
});

describe('of two sites that were set up alike', () => {
  const camera = { deviceId: cameraIds.yard, sourceType: 0, sourceId: { id: `${cameraIds.yard}` } };
  // Replaces the whole list by this one rule, so a different ruleId makes the usual rule count as
  // deleted.
  const answerRules = (demo: Demo, name: string, ruleId = PERSON_IN_THE_YARD) =>
    demo.answer(urls.analyticRules, { body: { success: true, rules: [{ ...camera, ruleId, name }] } });

  /** Starts an application that is notified of the same rule by both, as a tapped notification does. */
  async function open(north: Demo, south: Demo, name = 'Person in the yard') {
    const phone = startFakePhone();
    const tap = () =>
      phone.push.notify({
        additionalData: { rule_name: name, rule_id: PERSON_IN_THE_YARD, server_id: `${DEPOT}` },
      });
    // These keys must equal what genAnalyticRuleKey makes for the two services, here web1/2/|1 and
    // web2/2/|1. Otherwise findRuleEvent would drop the service as one that was never to notify
    // this device.
    const subscriptions = ['web1', 'web2'].map((serviceKey) => ({
      key: `${serviceKey}/${DEPOT}/|${PERSON_IN_THE_YARD}`,
      type: PushNotificationTypes.analyticRule,
      serviceKey,
    }));
    // Tapped before the application starts, as when the tap itself is what starts it.
    tap();
    await startApplication({
      ...withServices({ url: north.url, name: 'North' }, { url: south.url, name: 'South' }),
      [PushNotificationsStore.storageKey]: { subscriptions },
    });
    return tap;
  }
  const getOpened = () => AnalyticStore.getActiveEvent()?.rule.server?.service.name;
  const question = page.getByRole('dialog', { name: 'Which web service has sent this notification?' });

  test('the name of the rule tells which one has sent a notification, also where that answers last', async () => {
    const [north, south] = await Promise.all([startDemo(), startDemo()]);
    await answerRules(north, 'Person at the gate');
    await south.hold(urls.analyticRules);
    await open(north, south);
    // South is still held, so the one rule is North's. Its name differs from that in the
    // notification, and it must not be opened just for having come first.
    await expect.poll(() => AnalyticStore.getAnalyticRules()).toHaveLength(1);
    await south.release(urls.analyticRules);
    await expect.poll(getOpened).toBe('South');
  });

  // With the same rule on both, two candidates are 'named' and findEvent answers 'several'. With
  // North silent it answers 'awaited', but still gives both services, so the user needn't wait for
  // North.
  test.each<{ which: string; arrange?: (north: Demo, south: Demo) => Promise<unknown> }>([
    { which: 'both have the same rule' },
    { which: 'one of them is silent', arrange: (north) => north.hold(urls.analyticRules) },
    {
      which: 'one has deleted the rule, and the other has another name for it',
      // North lists only rule 7, so its candidate is 'gone', while South's is 'renamed'. As none
      // is 'named', both stay possible and the user is asked, although only South has a rule to
      // open.
      arrange: (north, south) =>
        Promise.all([answerRules(north, 'Van', 7), answerRules(south, 'Person at the gate')]),
    },
  ])('the user says which one has sent a notification where $which', async ({ arrange }) => {
    const [north, south] = await Promise.all([startDemo(), startDemo()]);
    await arrange?.(north, south);
    await open(north, south);
    await expect.element(question).toBeVisible();
    expect(getOpened()).toBe(undefined);
    // The answer becomes the service of the wish, which leaves South as the only candidate. So its
    // rule opens even where North is still silent or the name differs.
    await question.getByRole('button', { name: 'South' }).click();
    await expect.poll(getOpened).toBe('South');
    await expect.element(question).not.toBeInTheDocument();
  });

  test('they answer what they have been asked before, and no page that opens by itself takes the question away', async () => {
    const [north, south] = await Promise.all([startDemo(), startDemo()]);
    await north.hold(urls.analyticRules);
    await open(north, south);
    ApplicationActions.showMessageDialog({ message: 'Overwrite it?', outlivesPage: true });
    await north.release(urls.analyticRules);
    // More than one rule means that North's list has come as well, since the question has to hold
    // its place behind the message even then.
    await expect.poll(() => AnalyticStore.getAnalyticRules().length).toBeGreaterThan(1);
    await nextTurn();
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
    await expect.element(question).toBeVisible();
    // Stands for a view that others send. Unlike a page that the user chooses, it must leave the
    // question open.
    ApplicationActions.changePage(PageTypes.videoPush);
    await nextTurn();
    await expect.element(question).toBeVisible();
  });
});

test('the notification of a rule that was renamed opens it, be it by the new name or by the one before', async () => {
  const { phone, demo, ofRule } = await subscribe();
  // Takes the subscribed rule to be the first in the list. The others are sent back unchanged, so
  // that only a name differs.
  const [rule, ...others] = await rulesOf(demo);
  const getOpened = () => AnalyticStore.getActiveEvent()?.rule.name;
  // The application still holds the list with the former name. A notification that says 'Anybody'
  // matches nothing there, and has to wait for a newer list.
  await demo.answer(urls.analyticRules, {
    body: { success: true, rules: [{ ...rule, name: 'Anybody' }, ...others] },
  });
  phone.push.notify({
    ...ofRule,
    additionalData: { ...Object(ofRule.additionalData), rule_name: 'Anybody' },
  });
  await expect.poll(getOpened).toBe('Anybody');
  // Leaves the event's page, since the last poll would otherwise succeed without a second opening.
  ApplicationActions.changePage(PageTypes.live);
  // This one still says 'Person in the yard' where the list says 'Anybody'. The candidate is
  // 'renamed', and as the only one it opens without a question.
  phone.push.notify(ofRule);
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
});

/** The rules of the depot, as the web service lists them. */
async function rulesOf(demo: Demo): Promise<readonly object[]> {
  // Asks the demo directly instead of AnalyticStore, since the answer set later needs the plain
  // objects of a reply.
  const reply = await fetch(`${demo.url}${urls.analyticRules}?s=${DEPOT}`);
  return (await reply.json()).rules;
}
