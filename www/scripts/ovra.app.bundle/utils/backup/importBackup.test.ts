/*
 * Checks that `importBackup` replaces a configuration completely or not at all, in the stores, in
 * the local storage and in the password vault of a fake phone. Most cases install the site "Gate",
 * import "Yard" and then restart on a chosen state of the disk, because only a restart shows what
 * was really saved. `readDisk` and `writeDisk` copy and put back that state, and `recordDisks`
 * collects it around each write. Other cases make the import fail, through size or a broken vault,
 * and compare with the state before.
 */
import { mapValues } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { backupOf, readSite, startInstallation, wholeSite } from '../../../../../test/browser/installation';
import ApplicationActions from '../../actions/ApplicationActions';
import StartupActions from '../../actions/StartupActions';
import type { FakePhone } from '../../host/fake/FakePhone';
import { credentials } from '../../libs/device/credentials';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { filterList } from '../../stores/container/list';
import StartupStore from '../../stores/StartupStore';
import { documentsIn, type StoredDocument } from '../../types/StoredDocument';
import { generateExportData } from './ExportUtils';
import { importBackup } from './importBackup';

/**
 * Both parts are copied, since the storage and the vault go on changing after the call.
 */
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
    // Notes the disk before it writes, so each entry is what remains if the application ends just
    // before this step. `this` is passed on because two of the methods sit on `Storage.prototype`.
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
  // The vault may still be at work when the import has returned or failed. Its late writes are
  // steps too, so the watching goes on until it has settled.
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
    // Read after the restart, when the passwords of the other configuration must be gone too.
    // Sorted, because their order in the vault doesn't matter.
    const secrets = [...phone.credentials.values()].sort();
    outcomes.add([...readSite(), ApplicationStore.getProcessedDefaultsFile(), ...secrets].join());
  }
  // A set keeps the order of first appearance: the old configuration, then the new one. Any
  // mixture would be a third entry. The gap in the first line is the record of the defaults, still
  // empty for "Gate".
  expect([...outcomes]).toEqual([
    'Gate,key of Gate,word of Gate,,key of Gate,word of Gate',
    'Yard,key of Yard,word of Yard,file of Yard,key of Yard,word of Yard',
  ]);
});

test('a web view that loses its last writes still finds the old passwords', async () => {
  const { phone, restart } = await startInstallation('Gate');
  const { documents } = readDisk(phone);
  await importBackup(backupOf('Yard'));
  stateContainer.dispatch(filterList('cameras', 'door'));
  // The vault stays as it is after the import, while the documents go back to what they were
  // before. They need the old passwords, so the import must not delete those within the same run.
  await restart(() => writeDisk(phone, { ...readDisk(phone), documents }));
  expect(readSite()).toEqual(wholeSite('Gate'));
});

test('what the running application writes meanwhile does not take the new passwords away', async () => {
  const { phone, restart } = await startInstallation('Gate');
  // Taken before it is replaced, or the new `put` would call itself.
  const put = phone.shell.credentials?.put;
  Object.assign(phone.shell.credentials ?? {}, {
    async put(id: string, secret: string) {
      // Changes a store in the middle of the import, before each password is put away.
      stateContainer.dispatch(filterList('cameras', secret));
      await put?.(id, secret);
    },
  });
  await importBackup(backupOf('Yard'));
  // Taken before the restart, so that nothing written on the way down can help.
  const disk = readDisk(phone);
  await restart(() => writeDisk(phone, disk));
  expect(readSite()).toEqual(wholeSite('Yard'));
});

const YARD = backupOf('Yard');
const many = <Item>(length: number, make: (index: number) => Item) =>
  Array.from({ length }, (_, index) => make(index));

// The first backup is too long as a text. The second is short, but has 5000 tokens that would each
// need a place in the vault.
test.each([
  { what: 'ten megabytes', backup: { ...YARD, settings: { note: 'x'.repeat(10_000_000) } } },
  {
    what: 'thousands of passwords',
    backup: { ...YARD, archive: { all: many(5000, (n) => ({ token: `${n}` })) } },
  },
])('a backup with $what is refused before anything changes', async ({ backup }) => {
  const { phone } = await startInstallation('Gate');
  // Start-up is complete before the import, so the last check would show if a refused backup had
  // set it back.
  StartupActions.completeStartup();
  const before = readDisk(phone);
  await expect(importBackup(backup)).rejects.toMatchObject({ problem: 'tooLarge' });
  expect([readSite(), readDisk(phone), StartupStore.isComplete()]).toEqual([wholeSite('Gate'), before, true]);
});

/** The cameras of a large site, each with a copy in the cloud. Recorders send all of it again. */
const camerasOf = (count: number) => ({
  cameras: [{ cameraKey: 'k3/1/|1', ptz: { speed: 40 } }],
  archiveCameras: many(count, (id) => ({
    id: `00:11:22:33:44:55_${id}`,
    name: `Loading dock ${id}`,
    key: `k3/1/|${id}`,
    targetId: 1,
    server: 'Warehouse',
    serverKey: 'k3/1/',
    service: 'Yard',
    display: { gmtOffset: 1 },
    frameRate: 15,
  })),
  osd: many(count, (id) => ({
    position: 'top-left',
    content: ['name', 'date', 'time'],
    font: { name: 'Arial', size: 10, color: 16776960, style: 'normal', weight: 'bold', family: 'swiss' },
    lastUpdated: '2026-12-27T06:31:34.816Z',
    key: `k3/1/|${id}`,
  })),
});

// The lists are given up whole, not in part: first `osd`, and at 14,000 cameras `archiveCameras`
// as well.
test.each([
  { count: 5000, left: { osd: 5000, archiveCameras: 5000 } },
  { count: 7000, left: { osd: 0, archiveCameras: 7000 } },
  { count: 14_000, left: { osd: 0, archiveCameras: 0 } },
])(
  'a site of $count cameras is restored over itself, without what has no room and comes again',
  async ({ count, left }) => {
    await startInstallation();
    const backup = { ...YARD, cameras: camerasOf(count) };
    await importBackup(backup);
    // Now the storage is already filled by the first import, and the same amount has to find its
    // place again.
    await importBackup(backup);
    const { cameras } = await generateExportData(true);
    // The camera with its own `ptz` speed has to survive at each size, unlike the long lists.
    expect(cameras).toMatchObject({ cameras: backup.cameras.cameras });
    expect(mapValues(left, (_, name) => documentsIn(cameras as StoredDocument, name).length)).toEqual(left);
    expect(readSite()).toEqual(wholeSite('Yard'));
  },
);

test('a backup that outgrows the storage only in the stores is taken back, and start-up can begin again', async () => {
  const { phone } = await startInstallation('Gate');
  // Leaves little room. The thousand services are only about 12,000 characters long in the backup,
  // and outgrow the rest in the form that the stores save. As the ballast is part of `before`, it
  // has to survive too.
  localStorage.setItem('ballast', 'x'.repeat(5_000_000));
  const before = readDisk(phone);
  const services = many(1000, () => ({ url: 'a' }));
  await expect(importBackup({ ...YARD, container: { service: { services } } })).rejects.toMatchObject({
    problem: 'tooLarge',
  });
  // The vault has to finish taking back its changes before the disks can be compared.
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
    // A copy of the working functions, because the next line changes the vault object itself.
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
  // `importBackup` sets the application's section itself, after those of the backup, so "theirs"
  // is dropped.
  await importBackup({ ...YARD, application: { processedDefaultsFile: 'theirs' } });
  await restart();
  expect(ApplicationStore.getProcessedDefaultsFile()).toBe('ours');
});

test('without local storage a backup holds for the run', async () => {
  await startInstallation();
  // Browsers that block storage throw as soon as the property is read. The installation comes
  // first, while it still works. There is no restart here, as nothing could outlast one.
  const storage = vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Forbidden', 'SecurityError');
  });
  onTestFinished(() => storage.mockRestore());
  await importBackup(YARD);
  expect(readSite()).toEqual(wholeSite('Yard'));
});
