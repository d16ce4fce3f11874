import { expect, onTestFinished, test } from 'vitest';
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
import VideoPushStore from '../../stores/VideoPushStore';
import { Camera } from '../../types/Camera';
import { PTZControlDirections } from '../../types/PtzTypes';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { getSubscriptionKey } from '../../types/StoreUtils';

const DEPOT = 2;
const SIREN = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';
const PERSON_IN_THE_YARD = 1;

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const getShownLink = () => EventMonitoringStore.getActiveEvent('picture')?.eventLink?.guid;
const getNotices = () => ApplicationStore.getState().inAppNotifications.map(({ topic }) => topic);

/** What the push network brings to the phone, in the order in which it comes. */
function listenFor(demo: Demo, { push }: FakePhone): PushedNotification[] {
  const received: PushedNotification[] = [];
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
  const phone = startFakePhone();
  const demo = await startDemo();
  const received = listenFor(demo, phone);
  const application = await startApplication(withServices({ url: demo.url }));
  const { eventMonitoring, analyticRule } = PushNotificationTypes;
  const getLink = () => EventMonitoringStore.getLink(SIREN);
  const getRule = () => AnalyticStore.getAnalyticRules().find(({ id }) => id === PERSON_IN_THE_YARD);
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
  await expect.poll(() => demo.pushClients()).toMatchObject([{ links: [SIREN], rules: [{ id: 1 }] }]);
  await demo.triggerLink(DEPOT, SIREN);
  await demo.triggerRule(DEPOT, PERSON_IN_THE_YARD);
  await expect.poll(() => received).toHaveLength(2);
  const [ofLink = {}, ofRule = {}] = received;
  return { phone, demo, application, ofLink, ofRule };
}

test('a notification opens its event, be it by waking the application up or by starting it', async () => {
  const { phone, application, ofLink, ofRule } = await subscribe();
  phone.pause();
  phone.push.notify(ofRule);
  await nextTurn();
  expect(getPage()).not.toBe(PageTypes.analyticRuleEvent);
  phone.resume();
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
  expect(AnalyticStore.getActiveEvent()?.rule.name).toBe('Person in the yard');

  const restart = application.restart();
  phone.push.notify(ofLink);
  await restart;
  await expect.poll(getShownLink).toBe(SIREN);
  expect(getPage()).toBe(PageTypes.live);
  expect(EventMonitoringStore.getReceivedEvents()).toHaveLength(1);

  phone.push.notify(ofLink);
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
  await demo.hold(urls.analyticRules);
  const restart = application.restart();
  phone.push.notify(ofRule);
  await restart;
  await expect.poll(getPage).toBe(PageTypes.live);
  turn();
  await demo.release(urls.analyticRules);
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
  await expect.poll(() => demo.displays()).not.toEqual([]);
  await demo.pushTo(VideoPushStore.getGuid(), { type: 1, sender: 'Gate', content: { layout: 1, items } });
  await expect.poll(getPage).toBe(PageTypes.videoPush);
  await demo.release(urls.analyticRules);
  await expect.poll(getPage).toBe(PageTypes.analyticRuleEvent);
});

test('an opened notification waits for no list but its own', async () => {
  const { phone, demo, application, ofRule } = await subscribe();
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
  await expect.poll(getNotices).toEqual([`${DEPOT}/${PERSON_IN_THE_YARD}`]);
});
