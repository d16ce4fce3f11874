/*
 * Drives the panel of administration pages by bus messages, mode changes and clicks, then reads
 * what its container shows. `openPanel` replaces four page loaders with promises that stay open
 * until `answer` settles them, so a test decides which page arrives when. The cases follow pages
 * through loading, failing, losing their camera, system or log-in, and coming back. Since `state`
 * is shared between tests, each one sets up its systems and mode before it publishes the message
 * that tells of them.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { Camera } from '../../api-v2';
import { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import { accessLevelType } from '../../api-v2/head/permissionTables';
import { UserPermissions } from '../../api-v2/permissions/UserPermissions';
import { addSystem } from '../address/testing/addSystem';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { state } from '../state/state';
import type { ConfigPage, PageScript } from './ConfigPage';
import { SystemsPanel } from './SystemsPanel';
import { type PageParts, scripts } from './scripts';

afterEach(() => {
  vi.restoreAllMocks();
  state.serversInfo = [];
});

/** A host of pages that come when the test lets them, and whose scripts only note what they get. */
function openPanel() {
  const container = document.createElement('div');
  document.body.append(container);
  const started: ConfigPage[] = [];
  const start: PageScript = (page) => void started.push(page);
  // Holds the newest request for each page by its name. A second request replaces the resolver of
  // the first, so `answer` settles the later one.
  const waiting = new Map<string, (parts: PageParts | Promise<never>) => void>();
  for (const name of ['pageSystems', 'pageClient', 'pageEditSystems', 'pageSystemCameraSettings'] as const) {
    vi.spyOn(scripts, name).mockImplementation(
      () => new Promise((resolve) => void waiting.set(name, resolve)),
    );
  }
  // Does nothing for a page that nobody has asked for yet. Given a rejected promise instead of
  // parts, the loader's own promise rejects too, which stands for a failed download.
  const answer = (name: string, parts: PageParts | Promise<never> = { markup: `<h1>${name}</h1>`, start }) =>
    waiting.get(name)?.(parts);

  const loaded = vi.fn();
  const ending = new AbortController();
  subscribe('configPageLoaded', loaded, ending.signal);
  onTestFinished(() => {
    ending.abort();
    container.remove();
  });
  state.modes.main = mode.live;
  // The instance isn't kept, since the tests reach it through messages and its container alone. It
  // starts in live mode, so that entering the configuration is a real change.
  new SystemsPanel({ container });
  const enter = (main: 'configuration' | 'live') => {
    state.modes.main = mode[main];
    publish('modeChange', mode[main]);
  };
  // Pages that were left stay in the container and are only hidden, so what counts is which
  // children are visible, not how many there are.
  const shown = () =>
    [...container.children]
      .filter((child) => !(child as HTMLElement).hidden)
      .map((child) => child.textContent?.trim());
  return { container, started, waiting, answer, loaded, enter, shown };
}

test('the page that was asked for last is shown, whichever comes first, and only while it can be seen', async () => {
  const { started, answer, loaded, enter, shown, waiting } = openPanel();
  enter('live');
  publish('loadConfigPage', 'pageSystems');
  // Outside the configuration a wanted page is only remembered, and its script isn't requested.
  expect(waiting.size).toBe(0);

  enter('configuration');
  publish('loadConfigPage', 'pageClient');
  answer('pageClient');
  await expect.poll(shown).toEqual(['pageClient']);
  answer('pageSystems');
  const [page] = started;
  const until = vi.fn();
  // The signal lasts for one showing of the page, so going back to live mode has to abort it
  // exactly once.
  page?.whileShown((signal) => signal.addEventListener('abort', until));
  enter('live');
  expect([started.length, page?.isShown, until.mock.calls.length]).toEqual([1, false, 1]);
  expect(loaded.mock.calls.map(([name]) => name)).toEqual(['pageClient']);
});

test('a page that fails can be tried again, and one that the user may not see says so', async () => {
  const { answer, enter, shown, container, loaded } = openPanel();
  enter('live');
  enter('configuration');
  answer('pageSystems', Promise.reject(new Error('The web service is away.')));
  const failure = [expect.stringContaining('The page could not be loaded.')];
  await expect.poll(shown).toEqual(failure);
  container.querySelector('button')?.click();
  // Trying again takes the notice away at once, and the place stays empty until the next answer.
  await expect.poll(shown).toEqual([]);
  const fail = () => {
    throw new Error('The script has failed.');
  };
  // This time the download succeeds and the script throws when started, after its container was
  // added. The half-made page must go, leaving the same notice as before.
  answer('pageSystems', { markup: '', start: fail });
  await expect.poll(shown).toEqual(failure);
  container.querySelector('button')?.click();
  answer('pageSystems');
  await expect.poll(shown).toEqual(['pageSystems']);

  publish('loadConfigPage', 'pageUsers', '7');
  expect(shown()).toEqual(['You do not have permission to open this page.']);
  expect(loaded).toHaveBeenLastCalledWith('');
});

test('the page of a camera is left when its system has it no more, and waits for its return unless the device is gone', async () => {
  const { started, answer, enter, shown } = openPanel();
  const { server, cameras } = addSystem('7', { cameras: [1, 2] });
  const { fullAdmin } = accessLevelType;
  server.passthroughPermissions = new UserPermissions(undefined, undefined, undefined, fullAdmin);
  enter('live');
  enter('configuration');
  const device = Object.assign(new DeviceConfig(), { id: 3 });
  const open = async (camera: Camera | undefined) => {
    publish('loadConfigPage', 'pageSystemCameraSettings', '7', [device, camera]);
    answer('pageSystemCameraSettings');
    await expect.poll(shown).toEqual(['pageSystemCameraSettings']);
    // A page that is opened again isn't started again, so this gives the page started last, which
    // is the one just opened only on its first opening.
    return started.at(-1);
  };
  const [kept, gone] = cameras;
  await open(kept);
  const left = await open(gone);
  // Only the first camera is still listed, so the shown page has lost its subject. It is hidden
  // but not ended, as the camera may merely be disabled.
  publish('serverCamerasUpdated', server, cameras.slice(0, 1));
  const alert = page.getByRole('alertdialog');
  await expect.element(alert).toHaveTextContent('This camera has been deleted or disabled.');
  expect(left?.isShown).toBe(false);
  await page.getByRole('button', { name: 'OK' }).click();

  publish('serverCamerasUpdated', server, cameras);
  await open(gone);
  // The same page object is back, because pages are told apart by the ids of their records.
  expect(left?.isShown).toBe(true);

  // While the device is listed its camera may return, so the page lives on. The empty list after
  // it settles that the device is gone, and only then does the page end.
  publish('deviceListRetrieved', [device], server);
  expect(left?.ending.aborted).toBe(false);
  publish('deviceListRetrieved', [], server);
  expect(left?.ending.aborted).toBe(true);
  await expect.element(alert).toHaveTextContent('This camera has been deleted or disabled.');
});

test('pages of a system end when somebody else logs in to it, and not when its session is renewed', async () => {
  const { answer, enter, shown } = openPanel();
  const { server } = addSystem('1', { isLoggedIn: true });
  server.setUserGroup(new UserPermissions(undefined, undefined, undefined, accessLevelType.fullAdmin));
  server.username = 'operator';
  enter('configuration');
  answer('pageSystems');
  publish('loadConfigPage', 'pageSystemCameraSettings', '1');
  answer('pageSystemCameraSettings');
  await expect.poll(shown).toEqual(['pageSystemCameraSettings']);
  // The user name is still "operator", so this counts as a renewed session and the page with all
  // that it holds stays.
  publish('serverLoaded', '1', true);
  expect(shown()).toEqual(['pageSystemCameraSettings']);
  // The name has to change before the message. With "keeper" logged in, the page of "operator"
  // ends and the list of systems takes its place.
  server.username = 'keeper';
  publish('serverLoaded', '1', true);
  answer('pageSystems');
  await expect.poll(shown).toEqual(['pageSystems']);
});

test('a page that is still on its way when its system goes comes with that one', async () => {
  const { started, answer, enter, shown } = openPanel();
  const system = addSystem('7', {});
  const { fullAdmin } = accessLevelType;
  system.server.passthroughPermissions = new UserPermissions(undefined, undefined, undefined, fullAdmin);
  enter('live');
  enter('configuration');
  publish('loadConfigPage', 'pageSystemCameraSettings', '7');
  // Takes the system out of the shared list but keeps the entries, so that the very same ones can
  // return below.
  const listed = state.serversInfo.splice(0);
  publish('serverListRenewed', [system]);
  // The answer arrives for a page that is no longer awaited. It must not cover the notice, nor
  // start the script.
  answer('pageSystemCameraSettings');
  await expect.poll(shown).toEqual(['You cannot access System 7 right now.']);

  state.serversInfo.push(...listed);
  publish('serverLoaded', '7', true);
  answer('pageSystemCameraSettings');
  await expect.poll(shown).toEqual(['pageSystemCameraSettings']);
  // Two answers were given, and only the second one, after the system's return, has led to a
  // started page.
  expect(started).toHaveLength(1);
});

test('a page that is opened while the log-in to its system is lost comes with the new one', async () => {
  const { answer, enter, shown } = openPanel();
  const system = addSystem('7', { progress: 'failed' });
  const { server } = system;
  // The system is listed, but without permissions nobody can tell yet whether the user may open
  // the page. It therefore says that the system can't be reached, not that permission is missing.
  server.passthroughPermissions = null;
  enter('live');
  enter('configuration');
  publish('loadConfigPage', 'pageSystemCameraSettings', '7');
  expect(shown()).toEqual(['You cannot access System 7 right now.']);

  const { fullAdmin } = accessLevelType;
  server.passthroughPermissions = new UserPermissions(undefined, undefined, undefined, fullAdmin);
  // Permissions and this flag are in place before the message goes out, and the page then opens
  // without being asked for again.
  system.loaded = true;
  publish('serverLoaded', '7', true);
  answer('pageSystemCameraSettings');
  await expect.poll(shown).toEqual(['pageSystemCameraSettings']);
});
