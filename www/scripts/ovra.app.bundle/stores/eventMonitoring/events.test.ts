import { steadyNow } from '@brinmoor/chain';
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import type { EventPart } from '../../types/Occurrence';
import {
  allDefault,
  type EventState,
  MAX_EVENTS,
  MAX_MISSED,
  withEvents,
  withoutEvents,
  withoutOldEvents,
} from './events';
import { createOccurrences, findNew, isOver, isUnread, listNotified, withRead } from './occurrences';

const { Video, View, Log, Audio } = KZWEB2.EventMonitorLinkTargetTypes;

const profile = new KZWEB2.EventMonitorProfile(null, 'Night', 0, '', true, true);

/** An event such as "gate 3": a name, and the priority of its link. */
function createEvent(text: string, type: number = Video, timeout = 0) {
  const [, priority] = text.split(' ');
  const target = new KZWEB2.EventMonitorLinkTarget('', text, type);
  const link = new KZWEB2.EventMonitorLink(
    null,
    profile,
    text,
    null,
    target,
    Number(priority),
    false,
    timeout,
  );
  return new KZWEB2.EventMonitorLinkEvent(link);
}

const nothing: EventState = { occurrences: [], active: allDefault, isListCut: false };

const nameOf = ({ eventLink }: KZWEB2.EventMonitorLinkEvent) => eventLink?.guid;
const getActive = ({ active }: EventState, part: EventPart = 'picture') => {
  const shown = active[part];
  return shown.kind === 'event' ? nameOf(shown.event) : `(${shown.kind})`;
};
const getWaiting = ({ occurrences }: EventState) =>
  occurrences.filter(isUnread).map(({ event }) => nameOf(event));

/** As the live page does it in the end: what it shows has been read. */
const show = (state: EventState): EventState => ({
  ...state,
  occurrences: withRead(state.occurrences, (event) =>
    Object.values(state.active).some((shown) => shown.kind === 'event' && shown.event === event),
  ),
});

const receive = (
  state: EventState,
  batches: readonly (readonly KZWEB2.EventMonitorLinkEvent[])[],
  isPlaying = true,
  shown = profile,
) =>
  batches.reduce((before, events) => {
    const added = createOccurrences({ events, time: new Date() }, shown.showEventsList);
    const after = withEvents(before, shown, added);
    return isPlaying ? show(after) : after;
  }, state);

test.each([
  {
    why: 'the first of a batch, whatever was shown',
    batches: [['a 1'], ['b 9']],
    active: 'b 9',
    waiting: [],
  },
  {
    why: 'one that is more important',
    batches: [['a 5', 'b 2', 'c 4']],
    active: 'b 2',
    waiting: ['a 5', 'c 4'],
  },
  { why: 'not one of the same time', batches: [['a 5', 'b 5']], active: 'a 5', waiting: ['b 5'] },
  { why: 'one that still waits', batches: [['a 1', 'b 3'], ['c 5']], active: 'b 3', waiting: ['c 5'] },
])('shown is $why', ({ batches, active, waiting }) => {
  const state = receive(
    nothing,
    batches.map((names) => names.map((name) => createEvent(name))),
  );
  expect([getActive(state), getWaiting(state)]).toEqual([active, waiting]);
});

test('the more important one of two events is shown, whatever they show, and also where the other comes before it is', () => {
  const [siren, gate] = [createEvent('siren 1', View), createEvent('gate 3')];
  for (const batches of [[[siren, gate]], [[gate, siren]], [[siren], [gate]], [[gate], [siren]]]) {
    const state = show(receive(nothing, batches, false));
    expect([getActive(state), getWaiting(state)]).toEqual(['siren 1', ['gate 3']]);
  }
});

test.each([
  { order: 'the picture first', batches: [[Video, Audio]] },
  { order: 'the sound first', batches: [[Audio, Video]] },
  { order: 'the picture a minute later', batches: [[Audio], [Video]] },
  { order: 'the sound a minute later', batches: [[Video], [Audio]] },
])('picture and sound have their turns apart: $order', ({ batches }) => {
  const state = receive(
    nothing,
    batches.map((types) => types.map((type) => createEvent(`${type} 3`, type))),
  );
  expect([getActive(state), getActive(state, 'sound')]).toEqual([`${Video} 3`, `${Audio} 3`]);
  expect(getWaiting(state)).toEqual([]);
  const isOver = ({ event }: { event: KZWEB2.EventMonitorLinkEvent }) => nameOf(event) === `${Video} 3`;
  const later = withoutEvents(state, profile, state.active, isOver);
  expect([getActive(later), getActive(later, 'sound')]).toEqual(['(default)', `${Audio} 3`]);
});

test('what waits is shown when the event before ends, and the default link after the last', () => {
  const [first, second] = [createEvent('a 5'), createEvent('b 5', View)];
  let state = receive(nothing, [[first, second]], false);
  expect([getActive(state), getWaiting(state)]).toEqual(['a 5', ['a 5', 'b 5']]);
  const end = (over: KZWEB2.EventMonitorLinkEvent) =>
    withoutEvents(state, profile, state.active, ({ event }) => event === over);
  state = end(first);
  expect(getActive(state)).toBe('b 5');
  state = end(second);
  expect(getActive(state)).toBe('(default)');
});

test.each([
  { over: ['b 1'], active: 'a 5' },
  { over: ['a 5', 'b 1'], active: '(default)' },
])('after a pause in which $over ended, $active is active', ({ over, active }) => {
  const before = receive(nothing, [[createEvent('a 5')]]);
  const paused = receive(before, [[createEvent('b 1')]], false);
  const isOver = ({ event }: { event: KZWEB2.EventMonitorLinkEvent }) => over.includes(nameOf(event) ?? '');
  expect(getActive(withoutEvents(paused, profile, before.active, isOver))).toBe(active);
});

test('a profile without a list shows the newest, and lists none', () => {
  const bare = new KZWEB2.EventMonitorProfile(null, 'Night');
  const state = receive(nothing, [[createEvent('a 1')], [createEvent('b 9')]], true, bare);
  expect([getActive(state), state.occurrences.some(({ isListed }) => isListed)]).toEqual(['b 9', false]);
});

test('of too many events, the read ones go first, then the least important, and never the one that is shown', () => {
  const old = receive(nothing, [[createEvent('old 1')]]);
  const logs = Array.from({ length: MAX_EVENTS }, (_, index) =>
    createEvent(`${index} ${1 + (index % 10)}`, Log),
  );
  const state = receive(old, [[createEvent('shown 9'), ...logs]]);
  const names = state.occurrences.filter((each) => !isOver(each)).map(({ event }) => nameOf(event));
  expect([names.length, getActive(state)]).toEqual([MAX_EVENTS, 'shown 9']);
  expect([
    names.includes('old 1'),
    names.includes('shown 9'),
    names.includes('9 10'),
    names.includes('8 9'),
    state.isListCut,
  ]).toEqual([false, true, false, true, true]);
});

test('of too many events that nobody has seen in their time, the least important go first, then the oldest', () => {
  const clear = createEvent('by hand 10');
  const events = Array.from({ length: MAX_MISSED + 2 }, (_, index) =>
    createEvent(`${index} ${index === 9 ? 7 : 5}`, Video, 30),
  );
  const isDue = { events: [clear, ...events], time: new Date() };
  const occurrences = createOccurrences(isDue, true, steadyNow() - 30_000);
  const state = withoutOldEvents({ ...nothing, occurrences }, profile, allDefault);
  const left = [clear, ...events].map(nameOf).filter((name) => name !== '9 7' && name !== '0 5');
  expect([getActive(state), getWaiting(state), state.isListCut]).toEqual(['(default)', left, true]);
  expect(withoutOldEvents(state, profile, allDefault)).toEqual(state);
});

test('each event is taken once, however often it is told of, and one that happens again is another one', () => {
  const tell = (...names: readonly string[]) => names.map((name) => createEvent(name));
  const add = (state: EventState, told: readonly KZWEB2.EventMonitorLinkEvent[], since = 0) =>
    receive(state, [findNew(state.occurrences, told, since)]);
  const one = add(nothing, tell('gate 3', 'siren 1'));
  expect(findNew(one.occurrences, tell('siren 1', 'gate 3'), 0)).toEqual([]);
  const two = add(one, tell('gate 3', 'siren 1', 'gate 3'));
  expect(two.occurrences.map(({ event }) => nameOf(event))).toEqual(['gate 3', 'siren 1', 'gate 3']);
  const cleared = withoutEvents(two, profile, two.active, () => true);
  expect(findNew(cleared.occurrences, tell('gate 3', 'gate 3'), 0)).toEqual([]);
  expect(findNew(cleared.occurrences, tell('gate 3'), steadyNow() + 1)).toHaveLength(1);
});

test('a notification tells of the event whose time is the nearest, unless that is long before or after', () => {
  const [first, second] = [createEvent('gate 3'), createEvent('gate 3')];
  const occurrences = [
    { event: first, from: new Date(0), time: new Date(7000) },
    { event: second, from: new Date(30_000), time: new Date(37_000) },
  ].flatMap(({ event, ...times }) => createOccurrences({ events: [event], ...times }, true));
  const find = (time: number) => listNotified(occurrences, createEvent('gate 3'), new Date(time))[0]?.event;
  expect([5000, 20_000, 60_000, 100_000].map(find)).toEqual([first, second, second, undefined]);
  // Its recorder's clock may be far off, so one that has just come is that of the latest.
  const hasFound = (arrivedAt: number) =>
    listNotified(occurrences, createEvent('gate 3'), new Date(900_000), arrivedAt).length > 0;
  expect([steadyNow(), steadyNow() + 100_000].map(hasFound)).toEqual([true, false]);
});
