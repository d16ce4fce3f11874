/*
 * Tests the subscriptions against a channel that answers only when the test says so. createChannel
 * replaces subscribe and unsubscribe on the socket of a service: each request lands in asked with
 * functions that let it succeed or fail, and each release leaves its id in released. Fake timers
 * control the delay before a request is repeated, and settle lets promise callbacks run between
 * the steps.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { publish } from '../core/bus';
import { SubscriptionManager } from './SubscriptionManager';

const { pubSubTopic, websocketErrorCodes, Subscription, SubscribeFailure } = KZWEB2;

/** A channel whose answers the test gives, since no web service can be made to lose connections on time. */
function createChannel() {
  const service = new KZWEB2.Service('http://10.0.0.7/');
  const server = new KZWEB2.Server(service, 'Gate', '1', true, '0x1f');
  const callback = vi.fn();
  const asked: { succeed(): KZWEB2.Subscription; fail(errorCode: number): void }[] = [];
  const released: string[] = [];
  service.websocket.subscribe = (topic, _server, hear, _options, ids) =>
    new Promise((resolve, reject) => {
      asked.push({
        succeed() {
          // The raw topic within the id is what the log-out test looks for in released. The
          // leading number counts the requests made by the time of the answer.
          const id = `${asked.length} ${topic?.rawTopicStr} ${ids}`;
          const subscription = new Subscription(id, server, `${topic?.rawTopicStr}.0x1f`, hear);
          resolve(subscription);
          return subscription;
        },
        // As another copy of the library does, whose classes are others.
        fail: (errorCode) => reject({ ...new SubscribeFailure('failed', errorCode, topic, server, hear) }),
      });
    });
  service.websocket.unsubscribe = async (subscription) => {
    released.push(subscription.subscriptionId);
    return subscription;
  };
  return { server, callback, asked, released };
}

/**
 * No time passes, so no retry falls due, but the asynchronous variant lets pending promise
 * callbacks run.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const alerts = () => document.querySelectorAll('dialog');

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    // An alert left open would be counted by the next test.
    for (const button of document.querySelectorAll<HTMLElement>('dialog .fill')) button.click();
  });
});

test('a topic is subscribed once, and a later handler takes the place of the first', async () => {
  const { server, callback, asked } = createChannel();
  const manager = new SubscriptionManager();
  manager.subscribeFn(pubSubTopic.devices, server, () => {});
  // A subscription counts from the moment it is asked for, before any answer. The text is the
  // topic followed by the session id given to the server above.
  expect(manager.hasSubscriptions(server, 'devices.0x1f')).toBe(true);
  manager.subscribeFn(pubSubTopic.devices, server, callback);
  expect(asked).toHaveLength(1);
  // The system has its entry already, but what is unconfirmed is left out of it.
  expect(manager.subscriptions).toEqual({ [server.id]: {} });
  const subscription = asked[0]?.succeed();
  await settle();
  expect(manager.subscriptions).toEqual({ [server.id]: { 'devices.0x1f': subscription } });
  // The channel still holds the function from the first request. That the news reaches the second
  // handler shows that the handler is looked up at each publication.
  subscription?.externalCallback(subscription, ...(['news'] as never[]));
  expect(callback).toHaveBeenCalledWith(subscription, 'news');
  expect(manager.hasSubscriptions(server, pubSubTopic.triggers)).toBe(false);
});

test('a log-out releases what is subscribed, and what is confirmed only afterwards', async () => {
  const { server, callback, asked, released } = createChannel();
  const manager = new SubscriptionManager();
  manager.subscribeFn(pubSubTopic.devices, server, callback);
  asked[0]?.succeed();
  await settle();
  manager.subscribeFn(pubSubTopic.triggers, server, callback);
  // At this point devices is confirmed and has an id, so it is released at once. The request for
  // triggers is still open, and is released when its answer finds that nobody wants it any more.
  publish('serverLoggedOut', { server, cameras: [], devices: [], audio: [], triggers: [], loaded: false });
  expect(manager.hasSubscriptions(server)).toBe(false);
  asked[1]?.succeed();
  await settle();
  expect(released).toEqual([expect.stringContaining('devices'), expect.stringContaining('triggers')]);
});

test('a subscription that does not get through is sent again for as long as that takes, and the user is told once', async () => {
  const { server, callback, asked } = createChannel();
  const manager = new SubscriptionManager();
  manager.subscribeFn(pubSubTopic.avgFrameSize, server, callback, [771]);
  // Every round fails the latest request, with the two passing error codes in turn, and waits out
  // the retry delay of 3000 ms. The first request and 20 repetitions make 21.
  for (let attempt = 0; attempt < 20; attempt++) {
    expect(asked).toHaveLength(attempt + 1);
    asked[attempt]?.fail(attempt % 2 ? websocketErrorCodes.sendFailed : websocketErrorCodes.connectionLost);
    await settle();
    expect(alerts()).toHaveLength(1);
    await vi.advanceTimersByTimeAsync(3000);
  }
  expect(asked).toHaveLength(21);

  // Any other code is final: the interest is forgotten, and no 22nd request follows.
  asked[20]?.fail(websocketErrorCodes.loginRequired);
  await vi.advanceTimersByTimeAsync(3000);
  expect(asked).toHaveLength(21);
  expect(manager.hasSubscriptions(server)).toBe(false);
});
