import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import { resultsOf } from '../../../../../test/browser/answerOf';
import type { User, UserGroup } from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

new StateManager();

const { mainGate, carPark, workshop } = cameraIds;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const alert = page.getByRole('alertdialog');
const rowOf = (camera: string) =>
  page.getByRole('tree', { name: 'Permissions' }).getByRole('treeitem', { name: camera, exact: true });
const clickBox = async (camera: string) => {
  await expect.element(rowOf(camera)).toBeVisible();
  rowOf(camera).element().querySelector<HTMLElement>('.tickArea')?.click();
};

/** The page with the account "ines", whose group "Gatekeepers" has the cameras "Main Gate" and "Car Park West". */
async function openInes() {
  const { demo, first } = await startDemoSystems({ recorders: ['depot'] });
  await loadSystem(first);
  const shown = await openPage('pageUsers', first);
  await page.getByRole('row', { name: 'ines' }).click();
  const { server } = first;
  const readGroup = async () => {
    const [groups] = await resultsOf<[UserGroup[]]>((callback) => server.getUserGroups(callback));
    const group = groups.find(({ name }) => name === 'Gatekeepers');
    if (!group?.customGroupPermissions) throw new Error('There are no gatekeepers.');
    return { group, items: group.customGroupPermissions };
  };
  return {
    demo,
    server,
    shown,
    camerasOfGroup: async () => (await readGroup()).items.cameras,
    /** What another administrator does, who has the page open as well. */
    async giveCameras(cameras: readonly number[]) {
      const { group, items } = await readGroup();
      items.cameras = cameras;
      const [users] = await resultsOf<[User[]]>((callback) => server.getUsers(callback));
      await resultsOf((callback) =>
        users.find(({ username }) => username === 'piet')?.update(callback, group),
      );
    },
  };
}

test('what somebody else changes of a group stays, also when this page learns of it only as it saves', async () => {
  const { demo, camerasOfGroup, giveCameras } = await openInes();
  await clickBox('Workshop');
  await button('Apply').click();
  await giveCameras([carPark]);
  await button('Yes').click();
  await expect.poll(camerasOfGroup).toEqual([carPark, workshop]);
  await expect.element(rowOf('Main Gate')).toHaveAttribute('aria-checked', 'false');

  // Without knowing what the recorder holds, nothing is sent.
  await clickBox('Workshop');
  for (const path of [urls.userGroups, urls.users]) {
    for (const answer of [{ status: 500 }, { lists: 'empty' } as const]) {
      await demo.answer(path, answer);
      await button('Apply').click();
      await button('Yes').click();
      await expect.element(alert).toHaveTextContent('The users could not be loaded.');
      await button('OK').click();
      await expect.element(rowOf('Workshop')).toHaveAttribute('aria-checked', 'false');
    }
    await demo.answer(path);
  }
  expect(await camerasOfGroup()).toEqual([carPark, workshop]);
  await giveCameras([mainGate, workshop]);
  await button('Apply').click();
  await button('Yes').click();
  await expect.poll(camerasOfGroup).toEqual([mainGate]);
});

test('an account that somebody else has deleted is not made anew without the user', async () => {
  const { demo, server } = await openInes();
  await page.getByLabelText('Username', { exact: true }).fill('ines v.');
  const [users] = await resultsOf<[User[]]>((callback) => server.getUsers(callback));
  await resultsOf((callback) => users.find(({ username }) => username === 'ines')?.deleteUser(callback));
  await button('Apply').click();
  await expect.element(alert).toHaveTextContent('This account no longer exists.');
  await button('OK').click();
  await expect.element(button('Apply')).toBeDisabled(); // it would have no password
  expect(await demo.changes()).toMatchObject([{ id: 'ines', done: 'deleted' }]);
});

test('a change is sent although the user leaves the page while the recorder is slow', async () => {
  const { demo, shown } = await openInes();
  await page.getByLabelText('Username', { exact: true }).fill('ines v.');
  await demo.hold(urls.users);
  await button('Apply').click();
  shown.hide();
  await demo.release(urls.users);
  await expect.poll(() => demo.changes()).toMatchObject([{ id: 'ines', fields: { name: 'ines v.' } }]);
  await expect.poll(() => shown.isShown).toBe(false);
  await expect.element(page.getByLabelText('Username', { exact: true })).toHaveValue('');
});
