/*
 * Leads a fake phone through a series of networks and counts how often listenToNetwork reports a
 * change. The phone must exist before listening starts, since the kind of network is read right
 * then.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { listenToNetwork } from './listenToNetwork';

// A gap alone keeps the last named kind, so wifi, none, cellular is one change. An "online" while
// the kind is still "none" forgets it, so the name that follows is no news. From 3g to 4g stays
// one kind.
test.each([
  { title: 'changes without a gap', start: 'wifi', way: [{ type: '3g' }, { type: '4g' }], changes: 1 },
  {
    title: 'says only "online" of a change',
    start: 'wifi',
    way: [{ type: 'cellular', isOnline: true }],
    changes: 1,
  },
  {
    title: 'is silent about the end of a gap',
    start: 'wifi',
    way: [{ type: 'none' }, { type: 'cellular' }],
    changes: 1,
  },
  {
    title: 'is online before it can name the network',
    start: 'wifi',
    way: [{ type: 'none' }, { type: 'none', isOnline: true }, { type: 'cellular' }],
    changes: 0,
  },
  { title: 'starts without a network', start: 'none', way: [{ type: 'wifi' }], changes: 0 },
])('a phone that $title has changed to another network $changes times', ({ start, way, changes }) => {
  const { shell } = startFakePhone({ connection: { type: start } });
  const listening = new AbortController();
  onTestFinished(() => listening.abort());
  const onChange = vi.fn();
  const look = listenToNetwork(onChange, listening.signal);
  for (const { type, isOnline = false } of way) {
    // Set before the event, whose listener reads the kind at once.
    shell.connection = { type };
    if (isOnline) dispatchEvent(new Event('online'));
    look();
  }
  expect(onChange).toHaveBeenCalledTimes(changes);
});
