/*
 * Tries out in a browser how the users page treats the group of an account, against a demo
 * recorder. Each test first sets what the recorder answers, then opens the page and works it as a
 * user would, by roles and labels. It checks what the form shows, or which changes have reached
 * the recorder. Several tests let groups, cameras or soft triggers come late, to see that the form
 * takes them in without losing what was typed or ticked.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import { administrators, operators, permissions, watchers } from '../../../../../demo/site/userGroups';
import { groupPriorityTypes } from '../../../api-v2/head/permissionTables';
import { urls } from '../../../api-v2/head/urls';
import { publish } from '../../core/bus';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { listsOf } from '../../systems/systemLists';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

// Made for what its constructor does; nobody keeps the instance.
new StateManager();

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
const group = page.getByRole('combobox', { name: 'User group' });
const rowIn = (tree: string, name: string) =>
  page.getByRole('tree', { name: tree }).getByRole('treeitem', { name, exact: true });

async function openUsers(prepare: (demo: Awaited<ReturnType<typeof startDemoSystems>>['demo']) => unknown) {
  const { demo, first } = await startDemoSystems({ recorders: ['depot'] });
  // Has to come before the system is loaded, so that the first reading already meets the answers
  // that are held back or replaced.
  await prepare(demo);
  await loadSystem(first);
  await openPage('pageUsers', first);
  return { demo, system: first };
}

/** The group of "ines", as a recorder may tell of it. */
const gatekeepers = () => watchers('Gatekeepers', 'g-1', [cameraIds.mainGate]);

/**
 * Clicks at once, without the waiting that a locator does, so the row has to be there already. A
 * row without a tick area is passed over silently, which only a later expectation can notice.
 */
const press = (row: Element) => row.querySelector<HTMLElement>('.tickArea')?.click();

/** A new account with a group of its own. */
async function beginGroup() {
  await button('New').click();
  // A new local account is incomplete without a confirmed password, so Apply would stay disabled
  // whatever the group is.
  await field('Password').fill('lantern');
  await field('Confirm password').fill('lantern');
  await group.selectOptions('New User Group...');
}

test.each([
  { whose: 'an account', open: page.getByRole('row', { name: 'ines' }), name: 'Gatekeepers' },
  { whose: 'a new account', open: button('New'), name: 'Operators' },
])('the group of $whose is chosen when it comes, whatever was typed until then', async ({ open, name }) => {
  const { demo } = await openUsers((service) => service.hold(urls.userGroups));
  await open.click();
  await field('Username').fill('night watch');
  await field('Password').fill('lantern');
  await field('Confirm password').fill('lantern');
  await expect.element(group).toHaveDisplayValue('Loading…');
  // Name and password are complete by now, so it is the group alone that is waited for.
  await expect.element(button('Apply')).toBeDisabled();

  await demo.release(urls.userGroups);
  await expect.element(group).toHaveDisplayValue(name);
  // The groups that have come must not fill the fields anew.
  await expect.element(field('Username')).toHaveValue('night watch');
  await button('Apply').click();
  // The change arrives some time after the click, hence the polling. An array has to match in its
  // length too, so exactly one change is sent.
  await expect
    .poll(() => demo.changes())
    .toMatchObject([{ kind: 'user', fields: { name: 'night watch', password: 'lantern' } }]);
});

test.each([
  { told: administrators(), account: 'admin', ticked: { Live: true, Search: true, Configuration: true } },
  { told: operators(), account: 'frieda', ticked: { Live: true, Search: true, Configuration: false } },
])('$told.name show what they may do, also where the recorder keeps it to itself', async (example) => {
  const { told, account, ticked } = example;
  // Without the permissions in the answer, the ticks have to come from what the page itself knows
  // about these groups.
  const { permissions: _permissions, ...untold } = told;
  await openUsers((service) =>
    service.answer(urls.userGroups, { body: { success: true, groups: [untold] } }),
  );
  await page.getByRole('row', { name: account }).click();
  for (const [area, isTicked] of Object.entries(ticked)) {
    await expect.element(rowIn('Privileges', area)).toHaveAttribute('aria-checked', `${isTicked}`);
  }
  await expect.element(rowIn('Permissions', 'Harbour Depot')).toHaveAttribute('aria-checked', 'true');
});

test('where the group of an account is none to choose, the form says what it lacks', async () => {
  await openUsers((service) =>
    service.answer(urls.userGroups, { body: { success: true, groups: [operators()] } }),
  );
  // Before an account is chosen the box is empty, which differs from the request to choose that
  // follows.
  await expect.element(group).toHaveDisplayValue('');
  await page.getByRole('row', { name: 'ines' }).click();
  await expect.element(group).toHaveDisplayValue('Choose a user group');
  await expect.element(button('Apply')).toBeDisabled();
});

test('the group of a new account is the usual one or none, and never one that may do more', async () => {
  // With administrators as the only group there is something to fall back on, and the form must
  // not do so.
  const { demo, system } = await openUsers((service) =>
    service.answer(urls.userGroups, { body: { success: true, groups: [administrators()] } }),
  );
  await button('New').click();
  await expect.element(group).toHaveDisplayValue('Choose a user group');
  await demo.answer(urls.userGroups);
  publish('serverLoaded', system.server.id, true); // all is read again
  // The form was open all the while: a new account that had no group gets the usual one as soon as
  // it is listed.
  await expect.element(group).toHaveDisplayValue('Operators');
});

test('an account gets a new password whatever PTZ priority its group has', async () => {
  const priorities = [{ priority: groupPriorityTypes.ptz, value: -1 }];
  const groups = [{ ...gatekeepers(), priorities }];
  const { demo } = await openUsers((service) =>
    service.answer(urls.userGroups, { body: { success: true, groups } }),
  );
  await page.getByRole('row', { name: 'ines' }).click();
  await field('Password').fill('lantern');
  await field('Confirm password').fill('lantern');
  await button('Apply').click();
  // The fields are compared as a whole, so neither the name nor the group may go along with the
  // password.
  await expect
    .poll(() => demo.changes())
    .toContainEqual(expect.objectContaining({ id: 'ines', fields: { password: 'lantern' } }));
});

test('the box of all cameras says whether it also stands for those that come later', async () => {
  await openUsers(() => undefined);
  const all = rowIn('Permissions', 'Video Inputs');
  await page.getByRole('row', { name: 'ines' }).click();
  await expect.element(all).toHaveAttribute('aria-checked', 'mixed');
  // Counted from zero, this is the second group within the tree.
  const cameras = page.getByRole('tree', { name: 'Permissions' }).getByRole('group').nth(1);
  // The rows are collected once, before the first press. Asking again in between would find fewer
  // of them, since a ticked row no longer matches.
  for (const row of cameras.getByRole('treeitem', { checked: false }).elements()) press(row);
  await expect.element(all).toHaveAttribute('aria-checked', 'true');
  // Ticking all cameras one by one and ticking their box both end in "true". The title alone tells
  // them apart: it is there only when cameras added later are included.
  await expect.element(all).not.toHaveAttribute('title');
  press(all.element());
  await expect.element(all).toHaveAttribute('aria-checked', 'false');
  press(all.element());
  await expect.element(all).toHaveAttribute('title', 'Includes what is added later');
  await expect.element(button('Apply')).toBeEnabled();
});

test('a new group gets what was ticked as it was begun, and of what comes later only what is ticked by hand', async () => {
  const { demo, system } = await openUsers(() => undefined);
  await beginGroup();
  await expect.element(rowIn('Permissions', 'Workshop')).toHaveAttribute('aria-checked', 'true');
  for (const name of ['Safe', 'Vault']) await demo.addItem(system.server.id, 'cameras', name);
  // Makes the page read the cameras again, now with the two that came after the group was begun.
  await listsOf(system).cameras.ask();
  await expect.element(rowIn('Permissions', 'Safe')).toHaveAttribute('aria-checked', 'false');
  press(rowIn('Permissions', 'Vault').element());
  await expect.element(rowIn('Permissions', 'Vault')).toHaveAttribute('aria-checked', 'true');
  // Ticking one late camera must neither bring the other along nor clear what was ticked from the
  // start.
  await expect.element(rowIn('Permissions', 'Safe')).toHaveAttribute('aria-checked', 'false');
  await expect.element(rowIn('Permissions', 'Workshop')).toHaveAttribute('aria-checked', 'true');
});

test('a camera that comes while another one is taken from a group with all of them stays with the group', async () => {
  const { demo, system } = await openUsers(() => undefined);
  await page.getByRole('row', { name: 'ines' }).click();
  // The box is mixed at first, so one press ticks all cameras and those to come. Workshop is
  // ticked by that, and the next press takes it out.
  press(rowIn('Permissions', 'Video Inputs').element());
  press(rowIn('Permissions', 'Workshop').element());
  await demo.addItem(system.server.id, 'cameras', 'Safe');
  await listsOf(system).cameras.ask();
  const safe = rowIn('Permissions', 'Safe');
  await expect.element(safe).toHaveAttribute('aria-checked', 'true');
  // Clearing and ticking the late camera must not bring back Workshop, which was taken out by
  // hand.
  press(safe.element());
  await expect.element(safe).toHaveAttribute('aria-checked', 'false');
  press(safe.element());
  await expect.element(safe).toHaveAttribute('aria-checked', 'true');
  await expect.element(rowIn('Permissions', 'Workshop')).toHaveAttribute('aria-checked', 'false');
});

test.each([
  { whose: 'a new group', begin: beginGroup },
  {
    whose: 'a group that stops configuring',
    async begin() {
      await page.getByRole('row', { name: 'ines' }).click();
      // The group starts with everything allowed, so this press takes configuring away from it.
      press(rowIn('Privileges', 'Configuration').element());
    },
  },
])('$whose has the soft triggers that a system lists only after a while', async ({ begin }) => {
  const groups = [{ ...gatekeepers(), permissions: permissions({ config: 'all', items: 'all' }) }];
  const { demo, system } = await openUsers(async (service) => {
    await service.answer(urls.userGroups, { body: { success: true, groups } });
    // The list comes at once but empty, unlike a held one, so the form can't tell yet that
    // triggers will follow.
    await service.answer(urls.trigger, { lists: 'empty' });
  });
  await begin();
  await expect.element(rowIn('Permissions', 'Soft Triggers')).toHaveAttribute('aria-checked', 'true');
  await demo.answer(urls.trigger);
  await listsOf(system).triggers.ask();
  // The trigger was unknown when the group was begun or changed, and yet it is ticked, as its box
  // was.
  await expect.element(rowIn('Permissions', 'Yard Lights')).toHaveAttribute('aria-checked', 'true');
});

test('a group whose soft triggers are late is saved only when they have come', async () => {
  const { demo } = await openUsers((service) => service.hold(urls.trigger));
  await beginGroup();
  // The name includes the word for loading, so this row is no longer found once the triggers have
  // come.
  const triggers = rowIn('Permissions', 'Soft Triggers Loading…');
  await expect.element(triggers).toBeVisible();
  await expect.element(button('Apply')).toBeDisabled();
  await demo.release(urls.trigger);
  // Nothing else was done in between, so the triggers alone have kept the button disabled.
  await expect.element(button('Apply')).toBeEnabled();
  await expect.element(triggers).not.toBeInTheDocument();
  await expect.element(rowIn('Permissions', 'Yard Lights')).toHaveAttribute('aria-checked', 'true');
});

test('where there are no soft triggers, nobody waits for them, and the box of the whole system clears all cameras at once', async () => {
  await openUsers((service) => service.answer(urls.trigger, { lists: 'empty' }));
  await beginGroup();
  await expect.element(button('Apply'), { timeout: 15_000 }).toBeEnabled(); // an empty list is believed after 25 seconds
  const system = rowIn('Permissions', 'Harbour Depot');
  await expect.element(system).toHaveAttribute('aria-checked', 'true');
  // The box is fully ticked here, so a single press has to clear it together with the cameras
  // below, of which Workshop is checked as an example.
  press(system.element());
  await expect.element(system).toHaveAttribute('aria-checked', 'false');
  await expect.element(rowIn('Permissions', 'Workshop')).toHaveAttribute('aria-checked', 'false');
});
