import type { Locator } from 'playwright';
import type { Dice } from '../../../demo/pictures/dice';
import type { Change } from '../../../demo/steering';
import type { Named } from './openPage';

/** Asks the recorder itself at a path. */
export type Ask = <Reply>(path: string) => Promise<Reply>;

export type Chance = { dice: Dice; number: number; recorder: number; ask: Ask };

/** What a recorder should have changed afterwards. */
export type Asked = Pick<Change, 'kind' | 'id' | 'done' | 'fields'>;

/** One change that an administration page can make. */
export type Edit = Named & {
  /** Where the change is sent. */
  path: string;
  method: 'POST' | 'PUT' | 'DELETE';
  /** A field that tells the request from others of the same click. */
  parameter?: string;
  fill(form: Locator, chance: Chance): Promise<Asked>;
  /** Sends it, and answers whatever the page asks first. */
  send(form: Locator, asked: Asked): Promise<void>;
  /** What the page shows as stored, and what the recorder holds, in the same words. */
  readShown(form: Locator): Promise<string[]>;
  readHeld(ask: Ask): Promise<string[]>;
};

export const apply = (form: Locator): Promise<void> => form.locator('.apply:visible').click();

export const confirm = (form: Locator): Promise<void> =>
  form.page().locator('dialog[open]').getByRole('button', { name: 'Yes' }).click();
