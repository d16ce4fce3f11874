import type { Locator } from 'playwright';
import type { Dice } from '../../../demo/pictures/dice';
import type { Change } from '../../../demo/steering';

/** Asks the recorder itself at a path. */
export type Ask = <Reply>(path: string) => Promise<Reply>;

export type Chance = { dice: Dice; number: number; recorder: number; ask: Ask };

/** One change that an administration page can make. */
export type Edit = {
  /** The page, by the name under which it is opened. */
  page: string;
  /** Where the change is sent. */
  path: string;
  method: 'POST' | 'PUT' | 'DELETE';
  /** Fills the form, and gives what the recorder should have changed afterwards. */
  fill(form: Locator, chance: Chance): Promise<Pick<Change, 'kind' | 'id' | 'done' | 'fields'>>;
  /** Sends it, and answers whatever the page asks first. */
  send(form: Locator): Promise<void>;
  /** What the page shows as stored, and what the recorder holds, in the same words. */
  readShown(form: Locator): Promise<string[]>;
  readHeld(ask: Ask): Promise<string[]>;
};

export const apply = (form: Locator): Promise<void> => form.locator('.apply').click();

export const confirm = (form: Locator): Promise<void> =>
  form.page().locator('dialog[open]').getByRole('button', { name: 'Yes' }).click();
