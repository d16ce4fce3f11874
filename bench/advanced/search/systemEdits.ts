/*
 * Describes the single edit of the system page, a new name with an ampersand, which has to survive
 * the way to the recorder and back. The recorder's number, as text, is the id of the change.
 */
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { apply, type Edit } from './Edit';

export const systemEdits: readonly [Edit, ...Edit[]] = [
  {
    page: 'pageSystem',
    path: urls.systemInfo,
    method: 'POST',
    fill: async (form, { number, recorder }) => {
      const name = `Quay & Sons ${number}`;
      await form.locator('.systemName').fill(name);
      return { kind: 'system', id: `${recorder}`, done: 'changed', fields: { name } };
    },
    send: apply,
    readShown: async (form) => [await form.locator('.systemName').inputValue()],
    readHeld: async (ask) => [(await ask<{ systemName: string }>(urls.systemInfo)).systemName],
  },
];
