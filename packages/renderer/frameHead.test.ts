/*
 * Checks that `FrameReader` gets the time, flags and key frame mark out of raw bytes, plain or
 * H.264. Each case joins byte lists into one message and reads it with a fresh reader. Where a
 * head is cut, what is missing must read as a null time or zeros.
 */
import { expect, test } from 'vitest';
import { FrameReader, type StreamFrame } from './frameHead';

const TIME = '2024-05-06T07:08:09.123Z';

const bytesOf = (text: string) => [...new TextEncoder().encode(text)];
const messageOf = (...parts: number[][]) => new Uint8Array(parts.flat()).buffer;

/** An invalid time is null. */
const headOf = ({ time, flags, isIframe }: StreamFrame) => [time.toJSON(), flags, isIframe];

// Missing flag bytes are the low ones, so 0, 1 reads as 0x00010000. The highest flag must stay
// positive, which signed bit shifts would break.
test.each([
  { given: 'a key frame', time: TIME, rest: [0, 0, 0, 0, 1, 7, 8], head: [TIME, 0, true], data: [7, 8] },
  {
    given: 'the highest flag',
    time: TIME,
    rest: [0x80, 0, 0, 1, 2],
    head: [TIME, 0x80000001, false],
    data: [],
  },
  { given: 'half of its flags', time: TIME, rest: [0, 1], head: [TIME, 0x10000, false], data: [] },
  { given: 'a cut time', time: TIME.slice(0, 20), rest: [], head: [null, 0, false], data: [] },
  {
    given: 'no time',
    time: 'Camera 1'.padEnd(24),
    rest: [0, 0, 0, 0, 1, 7],
    head: [null, 0, true],
    data: [7],
  },
  { given: 'nothing', time: '', rest: [], head: [null, 0, false], data: [] },
])('a message with $given is read as far as it goes', ({ time, rest, head, data }) => {
  const message = messageOf(bytesOf(time), rest);
  const frame = new FrameReader().readPlain(message);
  expect([headOf(frame), [...frame.data]]).toEqual([head, data]);
  // The same buffer: the frame is a view, not a copy.
  expect(frame.data.buffer).toBe(message);
});

/**
 * The size 0x2d is 45: 16 of identifier and 29 of head.
 */
const SEI_START = [0, 0, 0, 1, 0x06, 0x05, 0x2d];
const SLICE = [0, 0, 0, 1, 0x65, 1, 1, 1];
const identifier = (length: number) => Array.from({ length }, (_, index) => 0x10 + index);

// A 3 after two zeros is dropped, so 0, 0, 3, 0, 0, 3, 1 is four zero flag bytes and the mark. In
// the last case, reading on past the slice's start code would take its 1 for the mark.
test.each([
  { given: 'a key frame', id: identifier(16), rest: [0, 0, 3, 0, 0, 3, 1, 0x80], head: [TIME, 0, true] },
  {
    given: 'a dependent frame',
    id: identifier(16),
    rest: [0, 0, 3, 0, 0, 3, 0, 0x80],
    head: [TIME, 0, false],
  },
  {
    given: 'an escape before its time',
    id: [0, 0, 3, 1, ...identifier(13)],
    rest: [0x80, 0, 0, 3, 3, 1, 0x80],
    head: [TIME, 0x80000003, true],
  },
  { given: 'an SEI that ends early', id: identifier(16), rest: [9], head: [TIME, 0x09000000, false] },
])('an H.264 message with $given has its head read, and stays whole', ({ id, rest, head }) => {
  const message = messageOf(SEI_START, id, bytesOf(TIME), rest, SLICE);
  const frame = new FrameReader().readH264(message);
  expect(headOf(frame)).toEqual(head);
  expect(frame.data).toEqual(new Uint8Array(message));
});

test('an H.264 message without a head is still a frame', () => {
  expect(headOf(new FrameReader().readH264(messageOf(SLICE)))).toEqual([null, 0, false]);
});
