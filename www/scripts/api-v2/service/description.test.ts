/*
 * Checks what a web service tells about itself: resource key, name, addresses, capabilities and
 * the times of configuration changes. Most cases feed a prepared reply to a demo server and
 * compare what reaches the callback, with stress on replies that are incomplete or oddly typed.
 * Where a value is remembered, the tests also look at what is kept and how many requests were
 * made.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { NetworkAddress, ResponseStatus, urls } = KZWEB2;
const generalFailure = new ResponseStatus(false, 'An error occurred.');

// The key may come as plain text or as JSON, and -1 stands for no key in both. A page of HTML or
// an empty object counts as a failure too.
test.each([
  { body: 'key=K-2', key: 'K-2' },
  { body: { key: 'K-2' }, key: 'K-2' },
  { body: { key: '-1' }, key: undefined },
  { body: 'key=-1', key: undefined },
  { body: {}, key: undefined },
  { body: '<html>Log in</html>', key: undefined },
])('the reply $body holds the resource key $key', async ({ body, key }) => {
  const { demo, service } = await startRecorders();
  // Set beforehand to show that a reply without a key leaves the old one in place.
  service.setResourceKey('K-1');
  await demo.answer(urls.resourceKey, { body });
  const answer = await answerOf((callback) => service.getResourceKey(callback));
  expect(answer).toEqual(key ? [new ResponseStatus(true), key] : [generalFailure]);
  expect(service.resourceKey).toBe(key ?? 'K-1');
});

test('the name of a web service is asked for until there is one', async () => {
  const { demo, service } = await startRecorders();
  // One answer for each of the first four questions. Neither a failure nor a success without a
  // name is remembered, so each of them leads to another request.
  await demo.answer(
    urls.serviceInfo,
    { body: { success: false, errorText: 'Log-in required' } },
    { status: 500, body: { errorText: 'Starting' } },
    { body: { success: true } },
    { body: { success: true, name: 'Head Office' } },
  );
  const ask = () => answerOf((callback) => service.friendlyName(callback));
  expect(await ask()).toEqual([new ResponseStatus(false, 'Log-in required')]);
  // The text in the body is passed on even though the status is 500.
  expect(await ask()).toEqual([new ResponseStatus(false, 'Starting')]);
  expect(await ask()).toEqual([new ResponseStatus(true), '']);
  expect(await ask()).toEqual([new ResponseStatus(true), 'Head Office']);
  expect(await ask()).toEqual([new ResponseStatus(true), 'Head Office']);
  // Five questions but four requests: the last was answered from the name already held.
  expect(await demo.requests(urls.serviceInfo)).toHaveLength(4);
});

test.each([
  {
    reply: {
      addresses: {
        internal: [{ protocol: 'http', host: '10.0.0.5', port: 8080 }, { host: '10.0.0.6' }],
        external: { protocol: 'https', host: 'video.example.test', port: 0 },
        relay: {
          address: { protocol: 'https', host: 'relay.example.test' },
          throttled: ['00:11:22:33:44:55'],
        },
      },
    },
    addresses: new KZWEB2.ServiceAddresses(
      [new NetworkAddress('http', '10.0.0.5', 8080), new NetworkAddress('http', '10.0.0.6', 80)],
      [],
      new NetworkAddress('https', 'video.example.test', 443),
      new NetworkAddress('https', 'relay.example.test', 443),
    ),
    throttled: ['00:11:22:33:44:55'],
  },
  {
    reply: {
      addresses: { internal: [{ host: '10.0.0.5', port: '8080' }], external: '', relay: { address: false } },
    },
    addresses: new KZWEB2.ServiceAddresses([new NetworkAddress('http', '10.0.0.5', 8080)]),
    throttled: [],
  },
  { reply: { success: true }, addresses: new KZWEB2.ServiceAddresses(), throttled: [] },
])('the addresses $reply are read', async ({ reply, addresses, throttled }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.addresses, { body: reply });
  const answer = await answerOf((callback) => service.getAddresses(callback));
  expect(answer).toEqual([new ResponseStatus(true), addresses, throttled]);
});

const unsupported = new ResponseStatus(false, 'service does not support capabilites');

// An empty set of capabilities is an answer, and means that pushing isn't possible. No set at all,
// or a reply that failed, gives the fixed error instead; the text 'No' from the service isn't
// passed on.
test.each([
  { reply: { success: true, capabilities: { pushnotifications_fcm: true } }, canPush: true },
  { reply: { success: true, capabilities: {} }, canPush: false },
  { reply: { success: true, name: 'Head Office' }, canPush: undefined },
  { reply: { success: false, errorText: 'No', capabilities: {} }, canPush: undefined },
])('a web service that answers $reply can push: $canPush', async ({ reply, canPush }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.serviceInfo, { body: reply });
  const answer = await answerOf((callback) => service.getCapabilites(callback));
  expect(answer).toEqual(
    canPush === undefined
      ? [unsupported]
      : [new ResponseStatus(true), new KZWEB2.ServiceCapabilites(canPush)],
  );
});

test('configuration changes are reported for each recorder that was asked about', async () => {
  const { demo, service, gate, warehouse } = await startRecorders();
  const lastUpdated = '2024-03-05T07:08:09Z';
  // The second recorder names no time, which must come out as null and not as the present moment.
  await demo.answer(urls.configUpdateStatus, {
    body: {
      statuses: [
        { sessionId: '0x1f', config: { lastUpdated } },
        { sessionId: '0xc', config: {} },
      ],
    },
  });
  const ask = answerOf((callback) => service.getConfigUpdateStatus(callback, [gate, warehouse]));
  expect(await ask).toEqual([
    new ResponseStatus(true),
    [
      new KZWEB2.ConfigUpdateStatus('0x1f', new Date(lastUpdated)),
      new KZWEB2.ConfigUpdateStatus('0xc', null),
    ],
  ]);
  // Both recorders go into one request, with `s` given once for each.
  const [request] = await demo.requests(urls.configUpdateStatus);
  expect(request?.query).toEqual([
    ['s', '0x1f'],
    ['s', '0xc'],
  ]);
});
