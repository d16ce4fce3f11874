/*
 * Checks that `importSafely` rejects in each way of failing, and that `vite:preloadError` reaches
 * the window only where a server has answered. The second and third case fail while the file is
 * fetched, so their `load` is never called.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { importSafely } from './importSafely';

/**
 * A function, so that the promise is rejected only once `importSafely` calls it and catches the
 * error.
 */
const refuse = () => Promise.reject(new TypeError('Once failed, never asked for again'));

test.each([
  { what: 'a module fails although its file is there', file: './main.ts', load: refuse, offers: 1 },
  {
    what: 'a file is missing, and the server has a page for that',
    file: '/?gone.js',
    load: vi.fn(),
    offers: 1,
  },
  { what: 'nobody answers', file: 'http://127.0.0.1:1/late.js', load: vi.fn(), offers: 0 },
])('where $what, new pages are offered: $offers', async ({ file, load, offers }) => {
  const offer = vi.fn();
  window.addEventListener('vite:preloadError', offer);
  onTestFinished(() => window.removeEventListener('vite:preloadError', offer));
  await expect(importSafely(load, [file], import.meta.url)).rejects.toThrow();
  expect(offer).toHaveBeenCalledTimes(offers);
});
