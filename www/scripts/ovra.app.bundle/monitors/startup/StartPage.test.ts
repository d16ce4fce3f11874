/*
 * Runs the whole application twice against one demo: a first run fills the live page, then trouble
 * is set up and a restart shows where the start leads. The tests read the current page and the
 * cameras on the live page from the stores, and cover when a poor start page gives way to a better
 * one and when it must stay.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { followStores } from '../../libs/followStores';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import StartupStore from '../../stores/StartupStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { PAGE_PATIENCE } from './runStartup';

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const getLive = () => PanelStore.getCamerasArray('live').map(({ name }) => name);

/** Ends a run that showed one camera, and begins the next one in the middle of a power cut. */
async function startInTrouble(cause: (demo: Demo) => Promise<void>) {
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  const application = await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
  await expect.poll(getLive).not.toEqual([]);
  // Puts the third camera in the first slot, so that the next run can be checked for bringing back
  // this choice.
  PanelActions.setCamera({ id: 'live', slot: 0, camera: CameraStore.getCameras()[2] });
  const shown = getLive();
  // The trouble begins after the first run has its cameras and before the restart, so it hits the
  // second start alone.
  await cause(demo);
  await application.restart();
  // A start completes even if its web service or recorder has failed.
  await expect.poll(StartupStore.isComplete).toBe(true);
  return { demo, shown };
}

// The last case touches the page, which counts as long as that is loaded.
test.each([
  ...['serviceinfo.web', 'auth.web', 'serverlist.web'].map((path) => ({
    cause: `${path} fails`,
    // The answer set here stays in force until the same path is released.
    begin: (demo: Demo) => demo.answer(path, { status: 500 }),
    end: (demo: Demo) => demo.release(path),
  })),
  {
    cause: 'the recorder is not up yet',
    begin: (demo: Demo) => demo.refuseLogins('1', 500),
    end: (demo: Demo) => demo.refuseLogins('1'),
  },
])(
  'a start in which $cause leads on to what the live page showed, as long as nobody has touched anything',
  async ({ begin, end }) => {
    const { demo, shown } = await startInTrouble(begin);
    await end(demo);
    await expect.poll(getPage).toBe('live');
    await expect.poll(getLive).toEqual(shown);
  },
);

test('whoever has touched anything stays where they are', async () => {
  const { demo } = await startInTrouble((demo) => demo.refuseLogins('1', 500));
  expect(getPage()).toBe('configuration');
  // Any key counts as a touch. It must come before the recorder recovers, or the page could
  // already have moved on.
  await userEvent.keyboard('x');
  await demo.refuseLogins('1');
  // Cameras show that the recorder is back, which is when an untouched start would go on to the
  // live page.
  await expect.poll(CameraStore.getCameras).not.toEqual([]);
  expect(getPage()).toBe('configuration');
});

test('a recorder that is switched off and lacks a log-in leads no start away from a slow one', async () => {
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate', 'warehouse'] });
  const application = await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
  await expect.poll(getLive).not.toEqual([]);
  const warehouse = serverNamed('Warehouse');
  ServerActions.disableServer(warehouse);
  const { explicit: loginType } = ServerLoginTypes;
  // Explicit log-in with empty credentials leaves the switched-off recorder in need of a log-in.
  ServerActions.updateServerSettings({ server: warehouse, loginType, username: '', password: '' });

  const shown: string[] = [];
  // The log-in takes 1000 longer than PAGE_PATIENCE, so the start has to cope with a recorder that
  // is merely slow.
  await demo.delay('login.web', PAGE_PATIENCE + 1000);
  await application.restart();
  // Records the page at store changes, since a brief visit to the servers page would be missed by
  // looking at the end alone.
  onTestFinished(followStores(() => void shown.push(getPage())));
  await expect.poll(getPage).toBe('live');
  expect(shown).not.toContain('servers');
});
