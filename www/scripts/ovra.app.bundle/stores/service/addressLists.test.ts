/*
 * Checks in which order, and grouped how, the addresses of a web service are listed for a search.
 * The first table covers the flat list of listAddresses, the second the places of listPlaces,
 * which puts the last and the entered address before that list, and the third what a phone's
 * platform leaves of addresses in numbers. Addresses are built from parts and compared as text, in
 * the first two tables along with their kind.
 */
import { expect, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import type { Place } from '../../libs/connection/findWebService';
import { type KnownAddresses, listAddresses, listPlaces } from './addressLists';

const at = (protocol: string, hostname: string, port?: number) =>
  new KZWEB2.NetworkAddress(protocol, hostname, port);

const typed = at('https', 'typed');
const relay = at('https', 'relay');
/**
 * The third has neither HTTP nor HTTPS and turns up in no expected list, since listAddresses picks
 * by these two schemes. The two with HTTP show that the given order is kept within a group.
 */
const inside = [at('http', 'in-1'), at('https', 'in-2'), at('ftp', 'in-3'), at('http', 'in-4')];
const seen = [at('https', 'seen-1'), at('http', 'seen-2')];
/**
 * The arguments are internal, detected, external and relay, which isn't the order of the resulting
 * list.
 */
const all = new KZWEB2.ServiceAddresses(inside, seen, at('https', 'out'), relay);

/**
 * The kind is written too, since a relay taken for an external address would have the same text.
 */
const write = (place: Place) => place.map(({ address, type }) => `${type} ${address}`);

// In the last case HTTPS has worked at the external address, so the outside counts as secured:
// seen-2 with HTTP is dropped, while in-1 and in-4 stay, being inside.
test.each<{ title: string; known: KnownAddresses; list: string[] }>([
  {
    title: 'HTTPS goes before HTTP, and the own network before the ways from outside',
    known: { addresses: all, originalAddress: typed },
    list: [
      'external https://typed/',
      'internal https://in-2/',
      'external https://out/',
      'detected https://seen-1/',
      'internal http://in-1/',
      'internal http://in-4/',
      'relay https://relay/',
      'detected http://seen-2/',
    ],
  },
  {
    title: 'what was typed without HTTPS goes behind that, and no address is there twice',
    known: {
      addresses: new KZWEB2.ServiceAddresses([at('https', 'in')], seen, at('http', 'out'), relay),
      originalAddress: at('http', 'typed', 8080),
    },
    list: [
      'internal https://in/',
      'detected https://seen-1/',
      'external http://typed:8080/',
      'relay https://relay/',
      'external http://out/',
      'detected http://seen-2/',
    ],
  },
  {
    title:
      'a side that has been reached by HTTPS is left for no HTTP there, and the relay says nothing of that',
    known: { addresses: all, secureAddresses: ['https://out/'] },
    list: [
      'internal https://in-2/',
      'external https://out/',
      'detected https://seen-1/',
      'internal http://in-1/',
      'internal http://in-4/',
      'relay https://relay/',
    ],
  },
])('$title', ({ known, list }) => {
  expect(write(listAddresses(known, 'typed'))).toEqual(list);
});

test.each([
  {
    title: 'what was never found is looked for where it was entered, by HTTPS and by HTTP',
    known: {},
    entered: 'gate.example:443/vms',
    first: ['external https://gate.example/vms/', 'external http://gate.example:443/vms/'],
    others: [],
  },
  {
    title: 'what was typed with http:// may lead to HTTPS',
    known: {},
    entered: 'http://gate.example',
    first: ['external http://gate.example/'],
    others: [['external https://gate.example/']],
  },
  {
    title: 'the address in use comes first, and everything else after it',
    known: {
      addresses: new KZWEB2.ServiceAddresses([at('http', 'in')], [], null, relay),
      lastAddress: relay,
    },
    entered: 'gate.example',
    first: ['relay https://relay/'],
    others: [['external https://gate.example/', 'external http://gate.example/'], ['internal http://in/']],
  },
  {
    title: 'https:// rules out all else',
    known: { addresses: all, lastAddress: at('http', 'in-1') },
    entered: 'HTTPS://gate.example:80',
    first: ['external https://gate.example:80/'],
    others: [
      ['internal https://in-2/'],
      ['external https://out/'],
      ['detected https://seen-1/'],
      ['relay https://relay/'],
    ],
  },
  {
    title: 'an entered address that once spoke HTTPS is not asked by HTTP',
    known: { lastAddress: at('https', 'gate.example'), secureAddresses: ['https://gate.example/'] },
    entered: 'gate.example',
    first: ['external https://gate.example/'],
    others: [],
  },
])('$title', ({ known, entered, first, others }) => {
  // Each place is a list of its own, so the comparison covers which addresses share a place as
  // well as their order.
  const places = listPlaces(known, entered);
  expect([write(places.first), places.others?.map(write)]).toEqual([first, others]);
});

// Android is left with the IPv4 address over HTTP alone, while iOS keeps all four. Entered
// addresses are filtered in the same way as named ones.
test.each([
  {
    platform: 'iOS',
    left: ['https://10.0.0.4/', 'https://[fe80::1]/', 'http://10.0.0.4/', 'http://[fe80::1]/'],
    entered: ['https://10.0.0.5/', 'http://10.0.0.5/'],
  },
  { platform: 'Android', left: ['http://10.0.0.4/'], entered: ['http://10.0.0.5/'] },
] as const)(
  'on $platform the addresses in numbers that are left are $left',
  ({ platform, left, entered }) => {
    // Has to come before the lists are made, since what is left of them depends on the platform.
    startFakePhone({ device: { platform } });
    // HTTPS stands first, as in the sorted list, which keeps the given order within a scheme.
    const numbers = ['https', 'http'].flatMap((protocol) => [
      at(protocol, '10.0.0.4'),
      at(protocol, 'fe80::1'),
    ]);
    const known = { addresses: new KZWEB2.ServiceAddresses([...numbers, at('https', 'gate')]) };
    const list = listAddresses(known, '').map(({ address }) => address);
    // Takes out the address with a name, so that only those in numbers are compared.
    expect(list.filter((address) => address !== 'https://gate/')).toEqual(left);
    // With nothing known, the first place comes from the entered text alone.
    expect(listPlaces({}, '10.0.0.5').first.map(({ address }) => address)).toEqual(entered);
  },
);
