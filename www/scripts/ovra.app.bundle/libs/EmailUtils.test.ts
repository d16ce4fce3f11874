/*
 * Checks what EmailUtils hands over, not what is delivered. A fake phone records the messages
 * given to its composer and the addresses opened outside the page, and each test starts its own
 * before composing, since the code under test looks the shell up at every call. The texts for a
 * picture are compared whole, so a changed line break or offset fails too.
 */
import { Clock, deviceClock } from '@brinmoor/recordings';
import { expect, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { setTimeZone } from '../../../../test/browser/setTimeZone';
import { Camera } from '../types/Camera';
import {
  canNativelyComposeEmail,
  composeEmail,
  isValidEmailAddress,
  messageBodyForFrame,
} from './EmailUtils';

test.each([
  ['a@b.cd', true],
  ['a@b.c', false],
  ['a@b.museums', true],
  ['@b.cd', false],
  ['a@@b.cd', false],
  ['a@b', false],
  ['write to a@b.cd today', true],
  ['https://support.example/contact', false],
])('%s holds an address: %s', (text, isValid) => {
  expect(isValidEmailAddress(text)).toBe(isValid);
});

test('a message is begun in the composer of the phone, whatever becomes of it there', async () => {
  const { emails } = startFakePhone();
  expect(canNativelyComposeEmail()).toBe(true);
  composeEmail('ann@gate.example', 'Update', 'One\nTwo');
  composeEmail('ann@gate.example');
  expect(emails).toEqual([
    { recipient: 'ann@gate.example', subject: 'Update', body: 'One\nTwo' },
    { recipient: 'ann@gate.example', subject: '', body: '' },
  ]);

  const onRejection = vi.fn();
  window.addEventListener('unhandledrejection', onRejection, { once: true });
  startFakePhone({ composeEmail: () => Promise.reject(new Error('No account')) });
  composeEmail('ann@gate.example');
  // The browser reports an unhandled rejection only after the pending microtasks, so a whole task
  // must pass first. Without this wait the check below would succeed even if nobody caught the
  // error.
  await new Promise((resolve) => setTimeout(resolve));
  expect(onRejection).not.toHaveBeenCalled();
});

test('without a composer the mail program gets every character, and the page stays', () => {
  const { openedAddresses } = startFakePhone({ composeEmail: undefined });
  expect(canNativelyComposeEmail()).toBe(false);
  composeEmail('ann@gate.example');
  composeEmail('a&b@gate.example', 'Gate? #1 & 2', 'One\nTwo = 100 %');
  // The "@" stays readable while "&" becomes %26, or it would start a new field. The single "\n"
  // goes out as %0D%0A.
  expect(openedAddresses).toEqual([
    'mailto:ann@gate.example?body=&subject=',
    'mailto:a%26b@gate.example?body=One%0D%0ATwo%20%3D%20100%20%25&subject=Gate%3F%20%231%20%26%202',
  ]);
});

test('a picture is sent with its time, its camera and its recorder', () => {
  // Months count from 0, so this is 31 January, 14:05:09 UTC; five and a half hours on it is
  // 19:35:09.
  const time = new Date(Date.UTC(2026, 0, 31, 14, 5, 9));
  const { camera } = listRecorder(addService('http://gate.example'));
  expect(messageBodyForFrame({ time, item: camera(2) }, new Clock(5.5))).toBe(
    'Time: 01/31/2026 07:35:09 PM (GMT+5:30)\nCamera: Camera 2\nSystem: Recorder 1',
  );
  // A new camera has neither name nor recorder. The third part then joins as empty text, which
  // leaves the closing line break.
  expect(messageBodyForFrame({ time, item: new Camera() }, new Clock(0))).toBe(
    'Time: 01/31/2026 02:05:09 PM (GMT+0:00)\nCamera: \n',
  );
});

test('two pictures of the night in which the clocks go back are sent with different times', async () => {
  await setTimeZone('Europe/Berlin');
  // Berlin leaves summer time at 01:00 UTC that night, so both moments read 02:10 there, and only
  // the offset tells them apart.
  const times = ['2026-10-25T00:10Z', '2026-10-25T01:10Z'].map((time) =>
    messageBodyForFrame({ time: new Date(time), item: new Camera() }, deviceClock),
  );
  expect(times).toEqual(
    [2, 1].map((offset) => `Time: 10/25/2026 02:10:00 AM (GMT+${offset}:00)\nCamera: \n`),
  );
});
