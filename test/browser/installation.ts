import { onTestFinished } from 'vitest';
import { credentials } from '../../www/scripts/ovra.app.bundle/libs/device/credentials';
import { stateContainer } from '../../www/scripts/ovra.app.bundle/stores/container';
import ServerStore from '../../www/scripts/ovra.app.bundle/stores/ServerStore';
import { importBackup } from '../../www/scripts/ovra.app.bundle/utils/backup/importBackup';
import { openStorage } from '../../www/scripts/ovra.app.bundle/utils/storage/openStorage';
import { startFakePhone } from './fakePhone';
import { forgetRun } from './forgetRun';

/** A backup of one site. Two of its sections have a password. */
export const backupOf = (site: string) => ({
  container: {
    service: {
      services: [
        {
          slug: 'k3',
          url: 'https://gate.example',
          name: site,
          auth: { username: 'ann', password: `key of ${site}` },
        },
      ],
    },
  },
  servers: {
    servers: [{ serverKey: 'k3/1/', credentials: { username: 'ann', password: `word of ${site}` } }],
  },
});

/** What `readSite` gives while the whole backup of a site is in use. */
export const wholeSite = (site: string) => [site, `key of ${site}`, `word of ${site}`];

export function readSite() {
  const [service] = stateContainer.getState().service.services;
  const [server] = ServerStore.toStorageData().servers;
  return [service?.name, service?.auth.password, server?.credentials?.password];
}

/** A phone on which the application's storage runs, empty or with the configuration of a site. */
export async function startInstallation(site?: string) {
  const phone = startFakePhone();
  localStorage.clear();
  let close = await openStorage();

  /** Forgets what is in memory, and leaves the storage alone. */
  async function end() {
    close();
    await credentials.preserveDuring(async () => forgetRun());
    await credentials.settled();
  }
  onTestFinished(end);

  /** @param whileOff changes the storage between the two runs */
  async function restart(whileOff?: () => void) {
    await end();
    whileOff?.();
    close = await openStorage();
    await credentials.settled();
  }

  if (site) {
    await importBackup(backupOf(site));
    await restart();
  }
  return { phone, restart };
}
