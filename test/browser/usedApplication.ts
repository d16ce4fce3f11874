import { expect } from 'vitest';
import UiStateActions from '../../www/scripts/ovra.app.bundle/actions/UiStateActions';
import type { PhoneShell } from '../../www/scripts/ovra.app.bundle/host/phoneShell';
import store from '../../www/scripts/ovra.app.bundle/stores/container';
import { expandListItems, filterList } from '../../www/scripts/ovra.app.bundle/stores/container/list';
import StartupStore from '../../www/scripts/ovra.app.bundle/stores/StartupStore';
import { startDemo } from './demo';
import { startFakePhone } from './fakePhone';
import { auth, serverDefaults } from './operator';
import { startApplication, withServices } from './startApplication';

const NAMES = [
  `"It's" a \\ <b>gate</b> & more\r\n`,
  'Ворота 正門 🚪',
  'half an emoji \ud83d',
  'שער \u202e1',
  'x'.repeat(500),
  '__proto__',
  'password',
];

/** An application that is connected to a site and has much to keep, under names that are hard to keep. */
export async function startUsedApplication(bridges: Partial<PhoneShell> = {}) {
  const phone = startFakePhone(bridges);
  const recorders = ['northGate', 'fieldStation'] as const;
  const demo = await startDemo({ recorders, serviceLogin: 'qdm', longSessionIds: true });
  await startApplication(withServices({ url: demo.url, name: NAMES[0], auth, serverDefaults }));
  await expect.poll(StartupStore.getCompletedServers, { timeout: 20_000 }).toHaveLength(recorders.length);
  for (const name of NAMES) {
    store.dispatch(filterList(name, name));
    store.dispatch(expandListItems('cameras', [name]));
    UiStateActions.setListSelection({ id: name, selected: name });
  }
  return { phone, demo };
}
