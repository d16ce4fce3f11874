import { expect, test } from 'vitest';
import { addressText, maskPassword, unmaskPassword } from './address';

const DOTS = '••••••••';

test.each([
  ['rtsp://kim:gull@10.0.0.3:554/a', `rtsp://kim:${DOTS}@10.0.0.3:554/a`],
  ['rtsp://kim:1234@10.0.0.3/a', `rtsp://kim:${DOTS}@10.0.0.3/a`],
  ['rtsp://kim:gu:l@l@10.0.0.3/a@2', `rtsp://kim:${DOTS}@10.0.0.3/a@2`],
  ['rtsp://kim:gu/ll@10.0.0.3/a', `rtsp://kim:${DOTS}@10.0.0.3/a`],
  ['kim:gull@10.0.0.3', `kim:${DOTS}@10.0.0.3`],
  ['rtsp://kim@10.0.0.3/a', 'rtsp://kim@10.0.0.3/a'],
  ['rtsp://10.0.0.3:554/a@2', 'rtsp://10.0.0.3:554/a@2'],
  ['10.0.0.3', '10.0.0.3'],
])('%s is shown as %s, and sent as it was', (address, shown) => {
  expect(maskPassword(address)).toBe(shown);
  expect(unmaskPassword(shown, address)).toBe(address);
});

test('the mask stands for the password wherever else the address has changed, until another is typed', () => {
  const stored = 'rtsp://kim:$&gull@10.0.0.3/a';
  expect(unmaskPassword(`rtsp://lee:${DOTS}@10.0.0.4/b`, stored)).toBe('rtsp://lee:$&gull@10.0.0.4/b');
  expect(unmaskPassword('rtsp://kim:tern@10.0.0.3/a', stored)).toBe('rtsp://kim:tern@10.0.0.3/a');
  expect(unmaskPassword('10.0.0.3', stored)).toBe('10.0.0.3');
});

test.each([
  [80, 'gate.local'],
  [0, 'gate.local'],
  [8080, 'gate.local:8080'],
])('port %i reads %s', (port, text) => expect(addressText({ hostName: 'gate.local', port })).toBe(text));
