import { expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import { NetworkUtils } from './NetworkUtils';

const { buildAddressString, serviceToNetworkAddress, isIPv4, isIPv6 } = NetworkUtils;

test.each([
  { url: 'https://gate.example/', protocol: 'https', hostname: 'gate.example', port: 443 },
  { url: 'https://gate.example:8443/', protocol: 'https', hostname: 'gate.example', port: 8443 },
  { url: 'http://gate.example:443/', protocol: 'http', hostname: 'gate.example', port: 443 },
  { url: 'http://192.168.1.10:8080/', protocol: 'http', hostname: '192.168.1.10', port: 8080 },
  { url: 'http://[fe80::1]:8080/', protocol: 'http', hostname: 'fe80::1', port: 8080 },
  { url: 'https://gate.example/vms/', protocol: 'https', hostname: 'gate.example', port: 443, path: '/vms/' },
])('$url and its parts lead to each other', ({ url, ...address }) => {
  expect(buildAddressString(address)).toBe(url);
  expect({ ...serviceToNetworkAddress(new KZWEB2.Service(url)) }).toEqual(address);
  expect([isIPv4(url), isIPv6(url)]).toEqual([url.includes('192.'), url.includes('[')]);
});

test.each(['', ' ', 'gate.example/evil', 'ann@gate.example', 'not a host', 'a:b', '?'])(
  'a web service that calls itself "%s" has named no address',
  (hostname) => expect(buildAddressString(new KZWEB2.NetworkAddress('https', hostname))).toBe(''),
);

test.each(['http://', 'not an address', 'https://ann:secret@gate.example', `x${'.x'.repeat(5000)}`])(
  'no entered text breaks anything: "%.30s"',
  (entered) => {
    const address = serviceToNetworkAddress(new KZWEB2.Service(entered));
    expect(JSON.stringify(address)).not.toContain('secret');
    expect([isIPv4(entered), isIPv6(entered)]).toEqual([false, false]);
  },
);

test.each([
  {
    isElsewhere: true,
    urls: ['http://192.168.1.10:8080/', 'https://172.20.0.1/', 'http://[fd00::1]/', 'http://nvr/'],
  },
  { isElsewhere: false, urls: ['http://172.32.0.1/', 'https://gate.example/', 'http://[2001:db8::1]/', ''] },
])('$urls lead elsewhere in another network: $isElsewhere', ({ isElsewhere, urls }) => {
  expect(urls.map(NetworkUtils.isPrivate)).toEqual(urls.map(() => isElsewhere));
});

test.each([
  { browser: undefined, phone: undefined, speed: 'unknown', kind: 'unknown' },
  { browser: undefined, phone: 'wifi', speed: 'cell_4g', kind: 'wifi' },
  { browser: { effectiveType: 'slow-2g' }, phone: 'wifi', speed: 'cell_2g_slow', kind: 'wifi' },
  { browser: { effectiveType: 'odd' }, phone: '2g', speed: 'cell_2g', kind: 'cell_2g' },
  { browser: { type: 'cellular' }, phone: undefined, speed: 'cell_3g', kind: 'cell' },
  { browser: undefined, phone: 'odd', speed: 'unknown', kind: 'unknown' },
])('where the browser tells $browser and the phone $phone, the network is $kind', (given) => {
  Object.defineProperty(navigator, 'connection', { configurable: true, value: given.browser });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'connection'));
  if (given.phone) startFakePhone({ connection: { type: given.phone } });
  expect(NetworkUtils.getEffectiveSpeed()).toBe(given.speed);
  expect(NetworkUtils.getConnectionType()).toBe(given.kind);
});
