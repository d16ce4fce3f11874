import { expect, onTestFinished, test, vi } from 'vitest';
import { backupOf, readSite, startInstallation, wholeSite } from '../../../../../test/browser/installation';
import ApplicationActions from '../../actions/ApplicationActions';
import StartupActions from '../../actions/StartupActions';
import type { FakePhone } from '../../host/fake/FakePhone';
import { credentials } from '../../libs/device/credentials';
import ApplicationStore from '../../stores/ApplicationStore';
import store from '../../stores/container';
import { filterList } from '../../stores/container/list';
import StartupStore from '../../stores/StartupStore';
import { importBackup } from './importBackup';

const readDisk = (phone: FakePhone) => ({
  documents: { ...localStorage },
  secrets: new Map(phone.credentials),
});
type Disk = ReturnType<typeof readDisk>;

function writeDisk(phone: FakePhone, { documents, secrets }: Disk) {
  localStorage.clear();
  Object.assign(localStorage, documents);
  phone.credentials.clear();
  for (const [id, secret] of secrets) phone.credentials.set(id, secret);
}

/** The disk as it is before each write that `work` leads to, and at the end. */
async function recordDisks(phone: FakePhone, work: () => Promise<void>): Promise<Disk[]> {
  const disks: Disk[] = [];
  function watch<Name extends string>(
    target: Record<Name, (key: string, value: string) => unknown>,
    name: Name,
  ) {
    const write = target[name];
    target[name] = function (this: unknown, key, value) {
      disks.push(readDisk(phone));
      return write.call(this, key, value);
    };
    return () => Object.assign(target, { [name]: write });
  }
  const stops = [
    watch(Storage.prototype, 'setItem'),
    watch(Storage.prototype, 'removeItem'),
    watch(phone.credentials, 'set'),
    watch(phone.credentials, 'delete'),
  ];
  await work().finally(() => credentials.settled().then(() => stops.forEach((stop) => void stop())));
  return [...disks, readDisk(phone)];
}

test('ended at any step, the application comes back with the whole old configuration or the whole new one', async () => {
  const { phone, restart } = await startInstallation('Gate');
  const disks = await recordDisks(phone, () =>
    importBackup(backupOf('Yard'), { defaultsFile: 'file of Yard' }),
  );

  const outcomes = new Set<string>();
  for (const disk of disks) {
    await restart(() => writeDisk(phone, disk));
    const secrets = [...phone.credentials.values()].sort();
    outcomes.add([...readSite(), ApplicationStore.getProcessedDefaultsFile(), ...secrets].join());
  }
  expect([...outcomes]).toEqual([
    'Gate,key of Gate,word of Gate,,key of Gate,word of Gate',
    'Yard,key of Yard,word of Yard,file of Yard,key of Yard,word of Yard',
  ]);
});

test('a web view that loses its last writes still finds the old passwords', async () => {
  const { phone, restart } = await startInstallation('Gate');
  const { documents } = readDisk(phone);
  await importBackup(backupOf('Yard'));
  store.dispatch(filterList('cameras', 'door'));
  await restart(() => writeDisk(phone, { ...readDisk(phone), documents }));
  expect(readSite()).toEqual(wholeSite('Gate'));
});

test('what the running application writes meanwhile does not take the new passwords away', async () => {
  const { phone, restart } = await startInstallation('Gate');
  const put = phone.shell.credentials?.put;
  Object.assign(phone.shell.credentials ?? {}, {
    async put(id: string, secret: string) {
      store.dispatch(filterList('cameras', secret));
      await put?.(id, secret);
    },
  });
  await importBackup(backupOf('Yard'));
  const disk = readDisk(phone);
  await restart(() => writeDisk(phone, disk));
  expect(readSite()).toEqual(wholeSite('Yard'));
});

const YARD = backupOf('Yard');
const many = <Item>(length: number, make: (index: number) => Item) =>
  Array.from({ length }, (_, index) => make(index));

test.each([
  { what: 'ten megabytes', backup: { ...YARD, settings: { note: 'x'.repeat(10_000_000) } } },
  {
    what: 'thousands of passwords',
    backup: { ...YARD, archive: { all: many(5000, (n) => ({ token: `${n}` })) } },
  },
])('a backup with $what is refused before anything changes', async ({ backup }) => {
  const { phone } = await startInstallation('Gate');
  StartupActions.completeStartup();
  const before = readDisk(phone);
  await expect(importBackup(backup)).rejects.toMatchObject({ problem: 'tooLarge' });
  expect([readSite(), readDisk(phone), StartupStore.isComplete()]).toEqual([wholeSite('Gate'), before, true]);
});

test('a backup may be as large as what it replaces', async () => {
  await startInstallation('Gate');
  const large = { ...YARD, settings: { note: 'x'.repeat(2_000_000) } }; // as the cameras of a large site
  await importBackup(large);
  await importBackup(large);
  expect(readSite()).toEqual(wholeSite('Yard'));
});

test('a backup that outgrows the storage only in the stores is taken back, and start-up can begin again', async () => {
  const { phone } = await startInstallation('Gate');
  localStorage.setItem('ballast', 'x'.repeat(5_000_000));
  const before = readDisk(phone);
  const services = many(1000, () => ({ url: 'a' }));
  await expect(importBackup({ ...YARD, container: { service: { services } } })).rejects.toMatchObject({
    problem: 'tooLarge',
  });
  await credentials.settled();
  expect([readSite(), readDisk(phone)]).toEqual([wholeSite('Gate'), before]);
  StartupActions.beginStartup();
  expect(StartupStore.isStarted()).toBe(true);
});

test.each(['put', 'readAll'])(
  'when the vault fails to %s, the old configuration stays',
  async (operation) => {
    const { phone, restart } = await startInstallation('Gate');
    const vault = phone.shell.credentials ?? {};
    const working = { ...vault };
    await restart(() => Object.assign(vault, { [operation]: () => Promise.reject(new Error('locked')) }));
    await expect(importBackup(YARD)).rejects.toMatchObject({ problem: 'secretsNotSaved' });
    await restart(() => Object.assign(vault, working));
    expect(readSite()).toEqual(wholeSite('Gate'));
  },
);

test('the record of the built-in defaults stays that of the installation', async () => {
  const { restart } = await startInstallation('Gate');
  ApplicationActions.setProcessedDefaultsFile('ours');
  await importBackup({ ...YARD, application: { processedDefaultsFile: 'theirs' } });
  await restart();
  expect(ApplicationStore.getProcessedDefaultsFile()).toBe('ours');
});

test('without local storage a backup holds for the run', async () => {
  await startInstallation();
  const storage = vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Forbidden', 'SecurityError');
  });
  onTestFinished(() => storage.mockRestore());
  await importBackup(YARD);
  expect(readSite()).toEqual(wholeSite('Yard'));
});
