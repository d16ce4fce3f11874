import type { FakePhone } from './FakePhone';

/** Under this name session storage has the texts in the cache directory, by their addresses. No system backup copies that either. */
export const CACHE_KEY = 'fakePhoneCache';

/** Has a fake phone keep the small files of its cache directory when the page is loaded anew. */
export function keepCache({ files, shell }: FakePhone): void {
  const bridge = shell.files;
  if (!bridge) return;
  const cache = new Map<string, string>(
    Object.entries(JSON.parse(sessionStorage.getItem(CACHE_KEY) ?? '{}')),
  );
  for (const [address, text] of cache) files.set(address, new Blob([text]));
  const keep = () => sessionStorage.setItem(CACHE_KEY, JSON.stringify(Object.fromEntries(cache)));
  const { write, remove } = bridge;
  Object.assign(bridge, {
    async write(directory, name, content) {
      const address = await write(directory, name, content);
      if (directory === bridge.cacheDirectory && content.size < LARGEST)
        cache.set(address, await content.text());
      keep();
      return address;
    },
    remove(address) {
      cache.delete(address);
      keep();
      return remove(address);
    },
  } satisfies Partial<typeof bridge>);
}

/** Bytes. What the user shares is gone by the next start anyway. */
const LARGEST = 1000;
