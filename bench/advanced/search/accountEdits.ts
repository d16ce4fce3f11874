/*
 * Describes random edits of the accounts page, one object for each, which editFigures.ts plays one
 * at a time. For each edit, fill types the change into the form and returns what the recorder is
 * expected to log, and send submits it. Then readShown and readHeld turn the page and the
 * recorder's answer into sorted lists that have to be equal. These lists hold names and groups
 * only, so a changed password or priority is checked by the logged change alone.
 */
import { chunk } from 'es-toolkit';
import type { Locator } from 'playwright';
import { pick } from '../../../demo/pictures/dice';
import { accountTypes, groupPriorityTypes } from '../../../www/scripts/api-v2/head/permissionTables';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type Ask, apply, type Chance, confirm, type Edit } from './Edit';

type Account = { name: string; groupName: string; accountType: number; managed: boolean };

/** The depot's own group that two accounts share. They stay, so that there is somebody to change it with. */
const SHARED_GROUP = 'Gatekeepers';

const listAccounts = async (ask: Ask) => (await ask<{ users: Account[] }>(urls.users)).users;

const accountsPage = {
  page: 'pageUsers',
  path: urls.users,
  send: apply,
  // The selector takes the first two cells of each row as one flat list, and chunk pairs them
  // again: the cells Tom, A, Ann, B give "Ann, B" and "Tom, A". Rows need both cells, or later
  // pairs would shift.
  readShown: async (form: Locator) => {
    const cells = await form.locator('tbody td:nth-child(-n + 2)').allTextContents();
    return chunk(cells, 2)
      .map(([name, group]) => `${name?.trim()}, ${group?.trim()}`)
      .sort();
  },
  // Has to build the same text as readShown and sort it the same way, so that the order of rows on
  // the page doesn't count.
  readHeld: async (ask: Ask) =>
    (await listAccounts(ask)).map(({ name, groupName }) => `${name}, ${groupName}`).sort(),
};

const open = (form: Locator, name: string) => form.locator(`tr[data-user="${name}"]`).click();

/** Opens one of the accounts that may change, and gives its name. */
async function openAny(form: Locator, { dice, ask }: Chance): Promise<string> {
  // Only local accounts that nobody else manages qualify, without admin and the shared group.
  // Taking the first one apart lets the compiler see, after the check below, that the list given
  // to pick isn't empty.
  const [first, ...others] = (await listAccounts(ask))
    .filter(({ accountType, managed }) => accountType === accountTypes.local && !managed)
    .filter(({ name, groupName }) => name !== 'admin' && groupName !== SHARED_GROUP);
  if (!first) throw new Error('There is no account to change.');
  // The run itself uses throws 0 to 3 of the same dice, so 20 keeps this choice apart from those.
  const { name } = pick(dice, 20, [first, ...others]);
  await open(form, name);
  return name;
}

async function typePassword(form: Locator, password: string): Promise<void> {
  await form.locator('.password').fill(password);
  await form.locator('.passwordConfirm').fill(password);
}

export const accountEdits: readonly [Edit, ...Edit[]] = [
  {
    ...accountsPage,
    method: 'PUT',
    fill: async (form, chance) => {
      const id = await openAny(form, chance);
      const password = `secret ${chance.number}`;
      await typePassword(form, password);
      return { kind: 'user', id, done: 'changed', fields: { password } };
    },
  },
  {
    ...accountsPage,
    method: 'PUT',
    // The ampersand and the tag have to appear as plain text: if the page took them for markup,
    // the text of the cell would differ from the name that the recorder holds. The id is still the
    // old name, under which the account was opened.
    fill: async (form, chance) => {
      const id = await openAny(form, chance);
      const name = `Tom & <b>Jerry ${chance.number}`;
      await form.locator('.username').fill(name);
      return { kind: 'user', id, done: 'changed', fields: { name } };
    },
  },
  {
    ...accountsPage,
    method: 'PUT',
    // The priority belongs to the group, though it is typed in the form of one of its accounts.
    // Hence the expected change is of kind group, and its id is the group's name.
    fill: async (form, { ask }) => {
      const [account] = (await listAccounts(ask)).filter(({ groupName }) => groupName === SHARED_GROUP);
      await open(form, account?.name ?? '');
      const priority = form.locator('.ptzPriority');
      // Goes round from 1 to 10 and so differs from the value before: 3 becomes 4, and 10 becomes
      // 1.
      const value = (Number(await priority.inputValue()) % 10) + 1;
      await priority.fill(`${value}`);
      const priorities = [{ priority: groupPriorityTypes.ptz, value }];
      return { kind: 'group', id: SHARED_GROUP, done: 'changed', fields: { priorities } };
    },
    send: async (form) => {
      await apply(form);
      await confirm(form);
    },
  },
  {
    ...accountsPage,
    method: 'POST',
    // The number of the edit keeps names apart within a run. A new account is logged under its own
    // name, and with an account type that isn't typed here but is expected all the same.
    fill: async (form, { number }) => {
      const [name, password, group] = [`Guest ${number}`, `secret ${number}`, 'Operators'];
      await form.locator('.new').click();
      await form.locator('.username').fill(name);
      await typePassword(form, password);
      await form.locator('.groupNames').selectOption(group);
      const fields = { name, password, accountType: accountTypes.local, group };
      return { kind: 'user', id: name, done: 'added', fields };
    },
  },
  {
    ...accountsPage,
    method: 'DELETE',
    // Opening the account also yields the id, and a deletion has no fields. Each one that succeeds
    // leaves fewer accounts for openAny, which throws when none is left.
    fill: async (form, chance) => ({
      kind: 'user',
      id: await openAny(form, chance),
      done: 'deleted',
      fields: {},
    }),
    send: async (form) => {
      await form.locator('.delete').click();
      await confirm(form);
    },
  },
];
