/*
 * Pins the literal forms of the keys that stores file things under, and checks the functions that
 * take such keys apart or sort entries by owner. One web service, one recorder and one camera are
 * built once and shared by the tests, which only read them. The expected texts are written out
 * rather than derived, so a changed form fails here.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import * as StoreUtils from './StoreUtils';

const service = new KZWEB2.Service('http://recorder.test/');
service.slug = 'k3x9q2';
const server = new KZWEB2.Server(service, 'Warehouse', '1');
server.detailInfo = new KZWEB2.ServerDetailInfo('10.0.0.11');
const camera = new KZWEB2.Camera(server, 0);

test('keys are what stored documents and backups hold', () => {
  expect(StoreUtils.getServerKey(server)).toBe('k3x9q2/1/');
  expect(StoreUtils.getServerKey(server, true)).toBe('k3x9q2/10.0.0.11/');
  expect(StoreUtils.getCameraKey(camera)).toBe('k3x9q2/1/|0');
  // The cut is made at the first "|", so a suffix after the camera's id, such as "-archive",
  // doesn't matter.
  expect(StoreUtils.serverKeyFromCameraKey(`${StoreUtils.getCameraKey(camera)}-archive`)).toBe('k3x9q2/1/');
  expect(StoreUtils.getAnalyticRuleKey(new KZWEB2.AnalyticRule(server, 4))).toBe('k3x9q2/1/|4');
  expect(StoreUtils.getEventMonitorProfileKey(new KZWEB2.EventMonitorProfile(service, 'Night'))).toBe(
    'k3x9q2|Night',
  );
  expect(StoreUtils.getVideoPushTargetKey(new KZWEB2.VideoPushTarget('T1', 'Wall', [server]))).toBe(
    'k3x9q2|T1',
  );
});

test.each([
  { key: 'k3x9q2/1/', isKey: true },
  { key: 'k3x9q2/10.0.0.11/', isKey: true },
  { key: 'k3x9q2/1/|0', isKey: false },
  { key: 'k3x9q2//', isKey: false },
  { key: 'k3x9q2', isKey: false },
  { key: 'b7d0aa/1/', isKey: false },
  { key: 'all', isKey: false },
])('that "$key" is the key of a recorder of the web service is $isKey', ({ key, isKey }) => {
  // After "k3x9q2/" there must be at least one character and then a single closing "/": "1/"
  // passes, while "/" and "1/|0" don't.
  expect(StoreUtils.isServerKeyForService(key, service)).toBe(isKey);
});

test.each([
  { owner: 'k3x9q2', kept: ['k3x9q', 'k3x9q22/1/'] },
  { owner: 'k3x9q2/1/', kept: ['k3x9q2', 'k3x9q2/12/', 'k3x9q2|Night', 'k3x9q', 'k3x9q22/1/'] },
])('with "$owner" goes all that is behind it, and nothing else', ({ owner, kept }) => {
  const keys = ['k3x9q2', 'k3x9q2/1/', 'k3x9q2/1/|0', 'k3x9q2/12/', 'k3x9q2|Night', 'k3x9q', 'k3x9q22/1/'];
  const record = Object.fromEntries(keys.map((key) => [key, 0]));
  // A shared beginning is not enough: in "k3x9q22/1/" the owner "k3x9q2" is followed by "2", not
  // by "/", "|" or the end.
  expect(Object.keys(StoreUtils.withoutOwners(record, owner))).toEqual(kept);
  expect(StoreUtils.withoutOwners(record, 'b7d0aa')).toBe(record);
});

test('a recorder whose id holds the marks of a key is found like any other', () => {
  // The id is escaped to "1%2F%7C2", so its marks can't end the recorder's part of the key early.
  const odd = new KZWEB2.Server(service, 'Odd', '1/|2');
  const key = StoreUtils.getServerKey(odd);
  expect(StoreUtils.isServerKeyForService(key, service)).toBe(true);
  expect(StoreUtils.serverKeyFromCameraKey(StoreUtils.genServerItemKey(odd, 7))).toBe(key);
});

test('a push subscription is filed under its link or rule, when the type fits', () => {
  const link = new KZWEB2.EventMonitorLink(service, null, 'G-1');
  const rule = new KZWEB2.AnalyticRule(server, 4);
  expect(StoreUtils.getSubscriptionKey(link, 'eventMonitoring')).toBe('G-1');
  expect(StoreUtils.getSubscriptionKey(rule, 'analyticRule')).toBe('k3x9q2/1/|4');
  expect(StoreUtils.getSubscriptionKey(link, 'analyticRule')).toBe('');
});
