/*
 * Checks the channel's binary frames against bytes written by hand, in both directions, and the
 * socket address made from a host. The layout is six bytes with the type first and the flags
 * third, sixteen of UUID, then three lengths (topic in two bytes, data and blob in four each), and
 * last the topic, data and blob themselves.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '..';
import { ProtocolFlags, ProtocolHeader, SubscribeMessage } from './messages';

/**
 * Spells the same sixteen bytes as `head`, so the two have to change together.
 */
const RID = '00112233-4455-4677-8899-aabbccddeeff';

/** The head of a frame, up to its lengths. */
const head = (type: number, flags: number) => [
  ...[type, 0, flags, 0, 0, 0],
  ...[0x00, 0x11, 0x22, 0x33, 0x44, 0x55, 0x46, 0x77, 0x88, 0x99, 0xaa, 0xbb, 0xcc, 0xdd, 0xee, 0xff],
];
const bytesOf = (text: string) => [...new TextEncoder().encode(text)];
const read = (...bytes: number[]) =>
  new KZWEB2.CompositeSerializer().unserialize(Uint8Array.from(bytes).buffer);

test.each([
  { requestedSid: '', text: '{"options":{}}' },
  { requestedSid: 'S1', text: '{"options":{"requestedSID":"S1"}}' },
])('a subscription is written byte by byte, earlier id: "$requestedSid"', ({ requestedSid, text }) => {
  const header = new ProtocolHeader(RID, 'motion.Tür', undefined, new ProtocolFlags(true, true));
  const frame = new KZWEB2.CompositeSerializer().serialize(
    new SubscribeMessage(header, requestedSid).marshal(),
  );
  // The topic's length is 11 for ten characters, since ü takes two bytes in UTF-8. The JSON is
  // plain ASCII, so its `length` is its byte count too.
  expect([...new Uint8Array(frame)]).toEqual([
    ...head(1, 3),
    ...[0, 11, 0, 0, 0, text.length, 0, 0, 0, 0],
    ...bytesOf(`motion.Tür${text}`),
  ]);
});

test.each([
  { sent: 'UTF-8', name: bytesOf('Tür') },
  { sent: 'one byte for each character', name: [0x54, 0xfc, 0x72] },
])('a name that comes as $sent is read', ({ name }) => {
  // Between the same JSON, 'Tür' takes four bytes or three. A lone 0xfc is not valid UTF-8, so the
  // second case can't be read as such.
  const data = [...bytesOf('{"data":{"args":["'), ...name, ...bytesOf('"]}}')];
  const { header, payload } = read(
    ...head(4, 0x1a),
    ...[0, 1, 0, 0, 0, data.length, 0, 0, 0, 2],
    ...bytesOf('a'),
    ...data,
    ...[7, 8],
  );
  expect(header).toMatchObject({ request: 4, rid: RID, topic: 'a' });
  expect(payload).toEqual({ data: { args: ['Tür'], blob: Uint8Array.of(7, 8) } });
});

test('a frame without data is empty, and its blob is dropped', () => {
  expect(read(...head(5, 0), 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 7).payload).toEqual({});
});

// The host's own scheme, port and path give way to ws and the first port. A bare IPv6 address
// gains brackets, and an empty host means that of the page.
test.each([
  { host: 'http://depot.example.test/', url: 'ws://depot.example.test:8070' },
  { host: 'https://10.0.0.4:8443/web', url: 'ws://10.0.0.4:8070' },
  { host: 'http://[fe80::1]:8080', url: 'ws://[fe80::1]:8070' },
  { host: 'fe80::1', url: 'ws://[fe80::1]:8070' },
  { host: '', url: `ws://${location.hostname}:8070` },
])('the socket of "$host" is at $url', ({ host, url }) => {
  expect(new KZWEB2.WebsocketConfig(host, 8070, 8071).getUrl()).toBe(url);
});
