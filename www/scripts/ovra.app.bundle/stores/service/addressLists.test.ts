import { expect, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import { getBestAddressList, getLikelyAddressList, type KnownAddresses } from './addressLists';

const at = (protocol: string, hostname: string, port?: number) =>
  new KZWEB2.NetworkAddress(protocol, hostname, port);

const typed = at('https', 'typed');
const relay = at('https', 'relay');
const inside = [at('http', 'in-1'), at('https', 'in-2'), at('ftp', 'in-3'), at('http', 'in-4')];
const seen = [at('https', 'seen-1'), at('http', 'seen-2')];

/** The candidates as short texts, as far as there are any. */
const orders = (known: KnownAddresses) =>
  [getBestAddressList(known), getLikelyAddressList(known)].map(({ list }) =>
    list?.map(({ address, type }) => `${type} ${address}`),
  );

test.each([
  {
    title: 'a web service that has named none is not looked for',
    known: { originalAddress: typed, lastAddress: relay },
    best: undefined,
    likely: undefined,
  },
  {
    title: 'everything has its place',
    known: {
      addresses: new KZWEB2.ServiceAddresses(inside, seen, at('https', 'out'), relay),
      originalAddress: typed,
      lastAddress: at('http', 'in-4'),
    },
    best: [
      'external https://typed/',
      'internal https://in-2/',
      'external https://out/',
      'detected https://seen-1/',
      'internal http://in-1/',
      'internal http://in-4/',
      'relay https://relay/',
      'detected http://seen-2/',
    ],
    likely: [
      'external http://in-4/',
      'relay https://relay/',
      'detected http://seen-2/',
      'internal http://in-1/',
      'internal http://in-4/',
      'detected https://seen-1/',
      'external https://out/',
      'internal https://in-2/',
      'external https://typed/',
    ],
  },
  {
    title: 'plain HTTP has its own places, and the relay is known again where it was the last',
    known: {
      addresses: new KZWEB2.ServiceAddresses([], seen, at('http', 'out'), relay),
      originalAddress: at('http', 'typed', 8080),
      lastAddress: relay,
    },
    best: [
      'detected https://seen-1/',
      'external http://typed:8080/',
      'relay https://relay/',
      'external http://out/',
      'detected http://seen-2/',
    ],
    likely: [
      'relay https://relay/',
      'relay https://relay/',
      'detected http://seen-2/',
      'external http://out/',
      'external http://typed:8080/',
      'detected https://seen-1/',
    ],
  },
  {
    title: 'what the user entered is not listed twice',
    known: { addresses: new KZWEB2.ServiceAddresses([at('https', 'typed')]), originalAddress: typed },
    best: ['internal https://typed/'],
    likely: ['internal https://typed/'],
  },
  {
    title: 'another path is another place',
    known: {
      addresses: new KZWEB2.ServiceAddresses([at('https', 'typed')]),
      originalAddress: { ...typed, path: '/vms/' },
    },
    best: ['external https://typed/vms/', 'internal https://typed/'],
    likely: ['internal https://typed/', 'external https://typed/vms/'],
  },
])('$title', ({ known, best, likely }) => {
  expect(orders(known)).toEqual([best, likely]);
});

test.each([
  {
    platform: 'iOS',
    left: ['https://10.0.0.4/', 'https://[fe80::1]/', 'http://10.0.0.4/', 'http://[fe80::1]/'],
  },
  { platform: 'Android', left: ['http://10.0.0.4/'] },
] as const)('on $platform the addresses in numbers that are left are $left', ({ platform, left }) => {
  startFakePhone({ device: { platform } });
  const numbers = ['https', 'http'].flatMap((protocol) => [
    at(protocol, '10.0.0.4'),
    at(protocol, 'fe80::1'),
  ]);
  const known = { addresses: new KZWEB2.ServiceAddresses([...numbers, at('https', 'gate')]) };
  const { list, timeout } = getBestAddressList(known);
  expect(list?.map(({ address }) => address).filter((address) => address !== 'https://gate/')).toEqual(left);
  expect(timeout).toBe(platform === 'iOS' ? 6000 : 3000);
});
