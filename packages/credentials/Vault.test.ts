import { expect, test } from 'vitest';
import { Vault } from '.';

test('no secret waits until another one is written, since the page may be left at any moment', async () => {
  const asked: string[] = [];
  const put = (id: string) => {
    asked.push(id);
    return new Promise<void>(() => {}); // it never answers
  };
  const storage = { readAll: async () => ({}), put, remove: async () => {} };
  const vault = new Vault(
    async () => storage,
    () => {},
  );
  await vault.open();
  vault.put('one', 'sesame');
  vault.put('other', 'sesame');
  // Before the first one counts as hanging: after that, the other would be written in any case.
  await expect.poll(() => asked, { timeout: 3000 }).toEqual(['one', 'other']);
});
