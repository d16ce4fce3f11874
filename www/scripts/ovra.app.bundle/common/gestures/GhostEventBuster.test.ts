/*
 * Sends made-up mouse and touch events to an element and checks which of them get past the
 * buster's capturing listeners on the window. Each test starts with watchTap, which builds its own
 * buster, watches TAP and logs what arrives.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { GhostEventBuster } from './GhostEventBuster';

const TAP = { x: 100, y: 200 };

/** Watches the place of a tap, and gives what then reaches an element. */
function watchTap() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const buster = new GhostEventBuster();
  const received: string[] = [];
  const element = document.body.appendChild(document.createElement('div'));
  // The timers must run before the real ones return: this buster's listeners stay on the window,
  // and a place left over would swallow events in later tests.
  onTestFinished(() => {
    vi.runAllTimers(); // with no place to watch, it lets everything pass
    vi.useRealTimers();
    element.remove();
  });
  for (const type of ['mousedown', 'mouseup', 'click', 'touchstart', 'touchend']) {
    element.addEventListener(type, () => received.push(type));
  }
  buster.addCoordinate(TAP.x, TAP.y);

  const send = (type: string, dx = 0, dy = 0) => {
    const place = { clientX: TAP.x + dx, clientY: TAP.y + dy };
    const event = type.startsWith('touch')
      ? new TouchEvent(type, {
          changedTouches: [new Touch({ identifier: 1, target: element, ...place })],
          bubbles: true,
        })
      : new MouseEvent(type, { ...place, bubbles: true });
    element.dispatchEvent(event);
  };
  return { buster, received, send };
}

test('the late events of a tap are swallowed, and its click once', () => {
  const { received, send } = watchTap();
  for (const type of ['mousedown', 'mouseup', 'click']) send(type, 3, -3);
  expect(received).toEqual([]);
  // The first click ended the watch, so a second one at the very same place gets through.
  send('click');
  expect(received).toEqual(['click']);
});

// Each direction is measured by itself and 25 still counts, so a corner about 35 pixels away is
// caught while 26 pixels straight across are not.
test.each([
  { dx: 25, dy: -25, isSwallowed: true },
  { dx: 26, dy: 0, isSwallowed: false },
  { dx: 0, dy: -26, isSwallowed: false },
])('an event $dx and $dy pixels away is swallowed: $isSwallowed', ({ dx, dy, isSwallowed }) => {
  const { buster, received, send } = watchTap();
  send('mousedown', dx, dy);
  expect(received.length === 0).toBe(isSwallowed);
  // An event outside the square also ends the watch, since only the places near it are kept.
  expect(buster.coordinates.length).toBe(isSwallowed ? 1 : 0);
});

test('a place is watched for 400 ms', () => {
  const { received, send } = watchTap();
  vi.advanceTimersByTime(399);
  send('mousedown');
  expect(received).toEqual([]);
  vi.advanceTimersByTime(1);
  send('mousedown');
  expect(received).toEqual(['mousedown']);
});

test.each([
  { platform: 'iOS', received: [] },
  { platform: 'Android', received: ['touchstart', 'touchend'] },
] as const)(
  'of new touches near a tap, $platform lets pass: $received',
  ({ platform, received: expected }) => {
    // Comes before watchTap, because addCoordinate asks for the device and adds the touch
    // listeners only on iOS.
    startFakePhone({ device: { platform } });
    const { received, send } = watchTap();
    for (const type of ['touchstart', 'touchend']) send(type);
    expect(received).toEqual(expected);
  },
);
