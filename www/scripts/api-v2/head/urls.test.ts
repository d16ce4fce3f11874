/*
 * Fails as soon as the renderer's own speed, step and time paths differ from `urls`.
 */
import { expect, test } from 'vitest';
import { searchPaths } from '../../../../packages/renderer/groups/searchPaths';
import { urls } from './urls';

test('the renderer, which cannot import the table, steers a search at the same paths', () => {
  const { speed, step, time } = urls;
  expect(searchPaths).toEqual({ speed, step, time });
});
