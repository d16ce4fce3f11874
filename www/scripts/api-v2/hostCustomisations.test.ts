/*
 * Runs the library in a page as a host would, first without the older client and then with it. The
 * second test lets the demo fail twice before it sends the real script, and follows the script
 * element as it comes, goes and stays.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../test/browser/demo';

const libraryScripts = () => document.querySelectorAll('script[src$="hostcustomizations.js"]');

/** Sets globals as a host page does, for the running test. */
function defineGlobals(globals: Record<string, unknown>): void {
  Object.assign(window, globals);
  onTestFinished(() => {
    for (const name of Object.keys(globals)) Reflect.deleteProperty(window, name);
  });
}

test('the library is published for the page, which may change it', async () => {
  await import('./global');
  const { KZWEB2 } = window as unknown as { KZWEB2: typeof import('.') };
  expect(new KZWEB2.ResponseStatus().errorCode).toBe(0);
  expect(() => Object.assign(KZWEB2, { WebSocketHandler: class {} })).not.toThrow();
  expect(libraryScripts()).toHaveLength(0);
});

test('a page of the older client gets its customisations once, also where the web service fails at first', async () => {
  const demo = await startDemo();
  await demo.answer(
    'hostcustomizations.js',
    { status: 503 },
    { body: '// What a proxy sends in its place.' },
    { body: 'hostcustomizations = {}; wireUpHostCustomizations = () => { wired.push("wired") };' },
  );
  const wired: string[] = [];
  // Comes before the globals because the module calls the function once as it loads; without
  // `loadCamera` that does nothing.
  const { loadHostCustomisations } = await import('./hostCustomisations');
  // `kz_URL` is listed, though undefined, so that the value which the loader writes there is
  // removed afterwards.
  defineGlobals({ loadCamera: () => {}, kz_URL: undefined, wired });
  const declaration = document.createElement('script');
  declaration.textContent = `const kz_URL = '${demo.url.replace(/\/$/, '')}';`;
  document.head.append(declaration);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());

  loadHostCustomisations();
  loadHostCustomisations(); // as another copy of the library does
  expect(libraryScripts()).toHaveLength(1);
  // The 503 raises an error event; the comment loads but defines nothing. Either way the element
  // goes and a timer starts.
  for (const _failure of ['refused', 'replaced']) {
    await expect.poll(libraryScripts).toHaveLength(0);
    vi.runAllTimers();
  }
  await expect.poll(() => wired).toEqual(['wired']);
  const [script] = libraryScripts();
  // A second load event must not wire the page again.
  script?.dispatchEvent(new Event('load'));
  loadHostCustomisations();

  expect(wired).toHaveLength(1);
  expect(libraryScripts()).toHaveLength(1);
});
