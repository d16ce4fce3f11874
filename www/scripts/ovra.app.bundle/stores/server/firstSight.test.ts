/*
 * Checks how stored entries of recorders turn into decided ones, using made-up recorders of one
 * web service. The first table runs decideOnServers on a list and looks at the entry of the first
 * recorder, the two tests after it look at keys and serial numbers across whole sets of entries,
 * and the last table runs followSettings on a single entry. Expected entries are mostly built by
 * laying the few changed members over a shared default entry, so a member that changes unasked
 * fails the test too.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { createDefaultServerUserData, type ServerUserData } from '../../types/ServerUserData';
import type { Entries } from './entries';
import { decideOnServers, followSettings } from './firstSight';

const { notSet, none, auto, serviceDefault, explicit } = ServerLoginTypes;

const service = new KZWEB2.Service('http://gate.example');
// Keys begin with the slug, so the recorder with id 1 has its entry under k3/1/.
service.slug = 'k3';

/**
 * Inputs and expected results both start from this one object, which works only as long as the
 * decisions copy an entry instead of changing it.
 */
const untouched = createDefaultServerUserData();
/**
 * decideOnServers takes the name over from the list. The serial number stays empty, since none is
 * set on these recorders.
 */
const listed = { ...untouched, listedName: 'Recorder' };
/**
 * Differs from the defaults in both texts, so that a result shows whose log-in was taken.
 */
const own = { username: 'operator', password: 'own' };
const defaults = { username: 'guard', password: 'shared' };
const noSettings = {
  enableAllServers: false,
  useDefaultCredentials: false,
  defaultUsername: '',
  defaultPassword: '',
};
const withDefaults = {
  ...noSettings,
  useDefaultCredentials: true,
  defaultUsername: defaults.username,
  defaultPassword: defaults.password,
};

type FirstSight = {
  recorder: string;
  /** How many the list has. */
  count?: number;
  /**
   * Taken as true when left out, and canAutoLogin as false, so a bare case is a recorder that
   * needs a password nobody has entered.
   */
  loginRequired?: boolean;
  canAutoLogin?: boolean;
  settings?: typeof noSettings;
  /**
   * Left out, there is no entry at all, which is not the same as one that is off: only a recorder
   * without an entry is switched on for being alone in the list.
   */
  known?: Partial<ServerUserData>;
  decided: Partial<ServerUserData>;
};

// The order of the checks in chooseLogin decides: a lost default password is put back first, then
// a log-in type already chosen stays, then credentials for all go before automatic log-in. With
// the default password empty, the result is explicit and off, although canAutoLogin is true and
// the recorder is the only one.
test.each<FirstSight>([
  { recorder: 'one that wants a log-in', decided: { enabled: false, loginType: explicit } },
  { recorder: 'one that is open to all', loginRequired: false, decided: { enabled: true, loginType: none } },
  {
    recorder: 'one whose password the web service has',
    loginRequired: false,
    canAutoLogin: true,
    decided: { enabled: true, loginType: auto },
  },
  {
    recorder: 'one whose copy of the default password never reached the vault',
    settings: withDefaults,
    known: { enabled: true, loginType: explicit, username: defaults.username },
    decided: { enabled: true, loginType: explicit, ...defaults },
  },
  {
    recorder: 'one of several',
    count: 2,
    loginRequired: false,
    decided: { enabled: false, loginType: none },
  },
  {
    recorder: 'one of several that are all to be used',
    count: 2,
    canAutoLogin: true,
    settings: { ...noSettings, enableAllServers: true },
    decided: { enabled: true, loginType: auto },
  },
  {
    recorder: 'one with credentials for all',
    canAutoLogin: true,
    settings: withDefaults,
    decided: { enabled: true, loginType: explicit, ...defaults },
  },
  {
    recorder: 'one with half the credentials for all',
    canAutoLogin: true,
    settings: { ...withDefaults, defaultPassword: '' },
    decided: { enabled: false, loginType: explicit },
  },
  {
    recorder: 'one that the user has switched off',
    loginRequired: false,
    settings: { ...noSettings, enableAllServers: true },
    known: { enabled: false },
    decided: { enabled: false, loginType: none },
  },
  {
    recorder: 'one with a password of its own',
    settings: withDefaults,
    known: { enabled: true, loginType: explicit, ...own },
    decided: { enabled: true, loginType: explicit, ...own },
  },
])('$recorder is decided on', ({ count = 1, settings = noSettings, known, decided, ...recorder }) => {
  const { loginRequired = true, canAutoLogin = false } = recorder;
  // Ids count from 1, so k3/1/ belongs to the first recorder however long the list is.
  const servers = Array.from({ length: count }, (_, index) => {
    const server = new KZWEB2.Server(service, 'Recorder', `${index + 1}`, loginRequired);
    return Object.assign(server, { canAutoLogin });
  });
  const entries: Entries = known ? { 'k3/1/': { ...untouched, ...known } } : {};
  expect(decideOnServers(entries, service, servers, settings)['k3/1/']).toEqual({ ...listed, ...decided });
});

// The old mark goes once recorders are listed, and so does the key made from an address. The keys
// with k31 must stay, though they begin with the same letters as those of k3.
test('what earlier versions have stored is found, and filed anew', () => {
  const servers = ['1', '2'].map((id) => new KZWEB2.Server(service, 'Recorder', id, false));
  for (const server of servers) server.detailInfo = new KZWEB2.ServerDetailInfo(`10.0.0.${server.id}`);
  const login = { loginType: explicit, ...own };
  const other = { 'k31/enable-all-servers/': untouched, 'k31/1/': untouched };

  // The second recorder has no entry, two are listed and the settings don't enable all, so only
  // the mark can switch it on.
  const entries = {
    ...other,
    'k3/enable-all-servers/': untouched,
    'k3/10.0.0.1/': { ...untouched, ...login },
  };
  expect(decideOnServers(entries, service, [], noSettings)).toEqual(entries); // nothing to file yet
  expect(decideOnServers(entries, service, servers, noSettings)).toEqual({
    ...other,
    'k3/1/': { ...listed, ...login, enabled: true },
    'k3/2/': { ...listed, enabled: true, loginType: none },
  });
});

// Recorder 2 reports the serial number filed under id 1. The old entry stays but loses that
// number, so that one entry of this web service claims it. The entry of k31 keeps its own, since
// only keys of the same web service are compared.
test('a recorder that is listed under another id is no longer the one that it was there', () => {
  const server = new KZWEB2.Server(service, 'Recorder', '2', false);
  server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo('10.0.0.2'), { serialNo: 'G-5' });
  const known = { ...untouched, listedSerial: 'G-5' };
  const decided = decideOnServers({ 'k3/1/': known, 'k31/1/': known }, service, [server], noSettings);
  const serials = Object.entries(decided).map(([key, { listedSerial }]) => [key, listedSerial]);
  expect(Object.fromEntries(serials)).toEqual({ 'k3/1/': '', 'k31/1/': 'G-5', 'k3/2/': 'G-5' });
});

// Complete credentials and a log-in type of none are settled and stay. Automatic log-in gives way
// to credentials for all only when both texts are there. serviceDefault goes back to notSet, which
// lets decideOnServers choose again. Enabling all passes over an explicit log-in without
// credentials, as in the last case.
test.each([
  { before: { loginType: explicit, ...own }, settings: withDefaults, after: {} },
  { before: { loginType: none }, settings: withDefaults, after: {} },
  { before: { loginType: auto }, settings: noSettings, after: {} },
  { before: { loginType: auto }, settings: withDefaults, after: { loginType: explicit, ...defaults } },
  { before: { loginType: auto }, settings: { ...withDefaults, defaultUsername: '' }, after: {} },
  { before: { loginType: serviceDefault }, settings: noSettings, after: { loginType: notSet } },
  {
    before: { loginType: none },
    settings: { ...noSettings, enableAllServers: true },
    after: { enabled: true },
  },
  { before: { loginType: explicit }, settings: { ...noSettings, enableAllServers: true }, after: {} },
])('a recorder with $before becomes $after under $settings', ({ before, settings, after }) => {
  // An empty after means that the settings leave the entry as it was.
  const entry = { ...untouched, ...before };
  expect(followSettings(entry, settings)).toEqual({ ...entry, ...after });
});
