/*
 * Starts the localization against a demo server and a browser store, to check where a text comes
 * from and when a listener hears of a change. `start` wires cache, loader and locales together;
 * the tests vary what the server answers and what the cache already holds. Caches get random
 * names, so no test finds what another has kept.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Demo, startDemo } from '../../test/browser/demo';
import { type CatalogueCache, IndexedDbCache, Loader, Locales, Localization, LocalStorageCache } from '.';
import { chooseLanguage } from './chooseLanguage';

const LANGUAGES = ['en', 'fr', 'fr_CA', 'nb', 'zh_CN'];

/**
 * The entry of the empty text is an object and not a list, so `readTexts` must skip it.
 */
const catalogue = (texts: Record<string, string>) => ({
  body: { locale_data: { mobile: { '': { lang: 'fr' }, ...toLists(texts) } } },
});
const toLists = (texts: Record<string, string>) =>
  Object.fromEntries(Object.entries(texts).map(([text, translation]) => [text, [translation]]));

/** An application that starts for a user of Canadian French. */
async function start(demo: Demo, cache: CatalogueCache, patience?: number): Promise<Localization> {
  const system = vi.spyOn(navigator, 'languages', 'get').mockReturnValue(['fr-CA', 'en']);
  onTestFinished(() => void system.mockRestore());
  const loader = new Loader(cache, (language) => `${demo.url}locale/${language}`, patience);
  const localization = new Localization(new Locales(LANGUAGES, loader));
  localization.setLocale(
    await localization.locales.getSystemLocale((changed) => localization.setLocale(changed)),
  );
  return localization;
}

test('a text comes from the region, else from the language, else it stays English', async () => {
  const demo = await startDemo({ anyOrigin: true });
  await demo.answer(
    'locale/fr',
    catalogue({ Close: 'Fermer', 'E-mail': 'E-mail', '{0} of {1}': '{0} sur {1}' }),
  );
  // An empty translation counts as none: `Close` is looked up here first, then found in `fr`.
  await demo.answer('locale/fr_CA', catalogue({ 'E-mail': 'Courriel', Close: '' }));
  const localization = await start(demo, new IndexedDbCache(`test-${crypto.randomUUID()}`));

  expect(localization.getLocale()?.tag()).toBe('fr_CA');
  // A plain object would give an inherited member for `constructor`; the Map of texts does not.
  const texts = ['E-mail', 'Close', '{0} of {1}', 'Cancel', 'constructor', ''];
  expect(texts.map(localization._)).toEqual([
    'Courriel',
    'Fermer',
    '{0} sur {1}',
    'Cancel',
    'constructor',
    '',
  ]);
});

test.each([
  { kind: 'database', createCache: () => new IndexedDbCache(`test-${crypto.randomUUID()}`) },
  { kind: 'local storage', createCache: () => new LocalStorageCache(crypto.randomUUID()) },
])(
  'a catalogue kept in the $kind serves without a network, and until a newer one comes',
  async ({ createCache }) => {
    const demo = await startDemo({ anyOrigin: true });
    const cache = createCache();
    await demo.answer('locale/fr_CA', catalogue({ Close: 'Fermer' }));
    await demo.answer('locale/fr', { status: 404, body: '<html>' });
    expect((await start(demo, cache))._('Close')).toBe('Fermer');

    // The loader writes to the cache without waiting for it, so the file must have landed before
    // the server goes away.
    await expect.poll(() => cache.get('fr_CA')).toBeDefined();
    await demo.answer('locale/fr_CA', { fault: 'drop' });
    expect((await start(demo, cache))._('Close')).toBe('Fermer');

    await demo.answer('locale/fr_CA', catalogue({ Close: 'Refermer' }));
    const localization = await start(demo, cache);
    // The kept `Fermer` may be given first; the newer text then comes through the callback.
    await expect.poll(() => localization._('Close')).toBe('Refermer');
  },
);

test('whoever has drawn texts hears of others that come later, and not of the same ones', async () => {
  const demo = await startDemo({ anyOrigin: true });
  const cache = new IndexedDbCache(`test-${crypto.randomUUID()}`);
  await demo.answer('locale/fr', { status: 404, body: '<html>' });
  /** What "Close" reads at first, and each time that something is told, until the web service has answered. */
  const follow = async (json: ReturnType<typeof catalogue>) => {
    await demo.answer('locale/fr_CA', json);
    await demo.hold('locale/fr_CA');
    // The server is held, so only the cache can answer. While that is empty, the 200 ms of
    // patience run out and the start goes on in English.
    const localization = await start(demo, cache, 200);
    const read = [localization._('Close')];
    localization.listen(() => read.push(localization._('Close')));
    await demo.releaseOne('locale/fr_CA');
    await expect.poll(() => cache.get('fr_CA')).toBe(JSON.stringify(json.body));
    return read;
  };
  // Each run starts with what the one before has kept. The third gets the very same JSON, at which
  // `fill` returns before it calls anybody.
  expect(await follow(catalogue({ Close: 'Fermer' }))).toEqual(['Close', 'Fermer']);
  expect(await follow(catalogue({ Close: 'Refermer' }))).toEqual(['Fermer', 'Refermer']);
  expect(await follow(catalogue({ Close: 'Refermer' }))).toEqual(['Refermer']);
});

test.each([
  { fault: 'no connection', answer: { fault: 'drop' } as const },
  { fault: 'no answer', answer: { fault: 'silence' } as const },
  { fault: 'an error page', answer: { body: '<html></html>' } },
  { fault: 'something else', answer: { body: { error: 'busy' } } },
])('with $fault the application starts in English', async ({ answer }) => {
  const demo = await startDemo({ anyOrigin: true });
  await demo.answer('locale/fr', answer);
  await demo.answer('locale/fr_CA', answer);
  // Both wrong bodies fail in `readTexts`, one at the parsing, the other for want of
  // `locale_data`. Silence never settles, so there the 50 ms end the wait.
  const localization = await start(demo, new IndexedDbCache(`test-${crypto.randomUUID()}`), 50);

  expect(localization._('Close')).toBe('Close');
});

test.each([
  { preferred: ['fr-CA'], chosen: 'fr_CA' },
  { preferred: ['fr-CH', 'en'], chosen: 'fr' },
  { preferred: ['pt-BR', 'fr'], chosen: 'fr' },
  { preferred: ['en-GB', 'fr'], chosen: 'en' },
  { preferred: ['zh-Hans-CN'], chosen: 'zh_CN' },
  { preferred: ['no'], chosen: 'nb' },
  { preferred: ['pt'], chosen: 'en' },
  { preferred: [], chosen: 'en' },
])('who prefers $preferred gets $chosen', ({ preferred, chosen }) => {
  // The order of preference comes first: `pt-BR` has no match, so `fr` follows, but `en-GB` gets
  // `en` although `fr` would match too.
  expect(chooseLanguage(preferred, LANGUAGES)).toBe(chosen);
});
