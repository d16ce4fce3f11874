import { expect, test } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import UiStateActions from '../../actions/UiStateActions';
import store from '../../stores/container';
import { expandListItems, filterList } from '../../stores/container/list';
import StartupStore from '../../stores/StartupStore';
import { encryptExportData, generateExportData } from './ExportUtils';
import { restoreBackup } from './restoreBackup';

const NAMES = [
  `"It's" a \\ <b>gate</b> & more\r\n`,
  'Ворота 正門 🚪',
  'half an emoji \ud83d',
  'שער \u202e1',
  'x'.repeat(500),
  '__proto__',
  'password',
];

/** Fills whatever an application keeps: with the help of a site that is connected, and of names. */
async function startUsedApplication() {
  startFakePhone();
  const recorders = ['depot', 'northGate', 'fieldStation'] as const;
  const { url } = await startDemo({ recorders });
  await startApplication(
    withServices(...NAMES.map((name) => ({ url, name, auth, serverDefaults })).slice(0, 2)),
  );
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(2 * recorders.length);
  for (const name of NAMES) {
    store.dispatch(filterList(name, name));
    store.dispatch(expandListItems('cameras', [name]));
    UiStateActions.setListSelection({ id: name, selected: name });
  }
}

test.each([true, false])(
  'a backup gives the same configuration, whatever the names hold; with passwords: %s',
  async (includeCredentials) => {
    await startUsedApplication();
    const before = await generateExportData(includeCredentials);
    const text = JSON.stringify(before);
    await restoreBackup(text);
    expect(await generateExportData(includeCredentials)).toEqual(JSON.parse(text));

    await restoreBackup(await encryptExportData(text, 'open "sesame" 🚪'), {
      passphrase: 'open "sesame" 🚪',
    });
    expect(await generateExportData(includeCredentials)).toEqual(JSON.parse(text));
  },
);
