/** Milliseconds until the page's own styles are asked for again. */
const PAUSE = 3000;

/** What has been asked for, by address. The page itself has begun with some of it. */
const known = new Map<string, Promise<void>>();

for (const element of document.querySelectorAll<HTMLLinkElement | HTMLScriptElement>(
  'link[rel=modulepreload], link[rel=stylesheet], script[type=module]',
)) {
  known.set('href' in element ? element.href : element.src, Promise.resolve());
  if (element.matches('[rel=stylesheet]')) repeatUntilStyled(element as HTMLLinkElement);
}

/** The page itself never asks again for its styles. By the time this runs, they have come or failed. */
function repeatUntilStyled(link: HTMLLinkElement): void {
  if (!isFetched(link.href) || hasRules(link)) return;
  const next = link.cloneNode() as HTMLLinkElement; // in the same place, since later styles go over earlier ones
  next.onerror = () => setTimeout(() => repeatUntilStyled(next), PAUSE);
  link.replaceWith(next);
}

function hasRules({ sheet }: HTMLLinkElement): boolean {
  try {
    return Boolean(sheet?.cssRules.length);
  } catch {
    return false; // some browsers have a locked sheet where none has come
  }
}

/** The web service answers, but only a new page can go on. */
class StalePage extends Error {}

/**
 * Carries out each `import()` of the built clients. Most browsers never ask again for a module that has failed once, and never
 * load one that imports it. So its files are fetched first, which may fail as often as it likes, and the import finds them in
 * the browser's cache. Where nothing but a new page helps, the window hears of it.
 *
 * @param load the import itself
 * @param files the module's own, and all that it can't run without
 * @param importer the address that the files are named from
 */
export async function importSafely<Module>(
  load: () => Promise<Module>,
  files: readonly string[],
  importer: string,
): Promise<Module> {
  const addresses = files.map((file) => new URL(file, importer).href);
  try {
    await Promise.all(addresses.map(bring));
    return await load().catch((error) => explain(error, addresses));
  } catch (payload) {
    if (payload instanceof StalePage)
      dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }));
    throw payload;
  }
}

function bring(address: string): Promise<void> {
  const begun = known.get(address);
  if (begun) return begun;
  const coming = address.endsWith('.css') ? applyStyles(address) : fetchScript(address);
  known.set(address, coming);
  coming.catch(() => known.delete(address)); // the next use tries again
  return coming;
}

/** Others lie on the phone, where nothing can be fetched. */
function isFetched(address: string): boolean {
  return address.startsWith('http');
}

async function fetchScript(address: string): Promise<void> {
  if (!isFetched(address)) return;
  await fetchFile(address).catch(() => fetchFile(address, 'reload'));
}

const applyStyles = (address: string): Promise<void> =>
  addStyles(address).catch(async () => {
    await fetchFile(address, 'reload');
    await addStyles(address);
  });

function addStyles(address: string): Promise<void> {
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.crossOrigin = ''; // as the page asks for those that it preloads
  link.href = address;
  return new Promise((resolve, reject) => {
    link.onload = () => resolve();
    link.onerror = () => {
      link.remove();
      reject(new Error(`No styles have come from ${address}`));
    };
    document.head.append(link);
  });
}

/** Once this ends, the browser has the whole file. */
async function fetchFile(address: string, cache?: RequestCache): Promise<void> {
  const reply = await fetch(address, { cache });
  await reply.arrayBuffer();
  const isPage = reply.headers.get('Content-Type')?.startsWith('text/html');
  if (reply.ok && !isPage) return;
  // After an update, the files of the web service have other names. Some servers have a page for what they don't know.
  const Failure = reply.ok || reply.status === 404 ? StalePage : Error;
  throw new Failure(`Status ${reply.status} from ${address}`);
}

/** An import fails although its files were there, where nothing may be cached, or where the page's own first request failed. */
async function explain(error: unknown, addresses: readonly string[]): Promise<never> {
  await Promise.all(addresses.map((address) => fetchFile(address))).catch((reason) => {
    throw reason instanceof StalePage ? reason : error;
  });
  throw new StalePage(String(error), { cause: error });
}
