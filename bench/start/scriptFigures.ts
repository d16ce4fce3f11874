import { gzipSync } from 'node:zlib';
import { sum } from 'es-toolkit';
import type { BrowserContext } from 'playwright';
import type { Figure } from '../Figure';
import { Installation, waitForPage } from './Installation';
import type { Application } from './serveApplication';

const isPage = (source: string) => /\/pages\/.*Page\.tsx$/.test(source);

/** The splash screen, and the page that follows it. */
const OPENED_PAGES = 2;

/** What is fetched for the first screen: that of a newcomer, and that of a user with a web service. */
export function measureScripts(application: Application): Promise<Figure[]> {
  return Installation.use({}, async (installation) => {
    const welcome = await weighScreen(await installation.launch(), application, 'Get Started');
    await installation.addWebService(application.url);
    const live = await weighScreen(await installation.launch(), application, 'Live');
    return [
      {
        name: 'JavaScript of the first screen, compressed',
        value: Math.max(welcome.kilobytes, live.kilobytes),
        limit: 200,
        unit: 'KB',
        beside: `"Get Started" ${welcome.kilobytes.toFixed(1)} KB, "Live" ${live.kilobytes.toFixed(1)} KB`,
      },
      {
        name: 'pages that the first screen fetches without opening them',
        value: Math.max(welcome.pages, live.pages) - OPENED_PAGES,
        limit: 0,
        unit: '',
      },
    ];
  });
}

async function weighScreen(browser: BrowserContext, { url, sources }: Application, title: string) {
  const scripts = new Set<string>();
  browser.on('request', (request) => {
    if (request.resourceType() === 'script') scripts.add(request.url());
  });
  const page = await browser.newPage();
  await page.goto(url);
  await waitForPage(page, title);

  const sizes = await Promise.all([...scripts].map(weighScript));
  const pages = [...scripts].flatMap((script) => sources.get(script) ?? []).filter(isPage);
  return { kilobytes: sum(sizes) / 1000, pages: pages.length };
}

async function weighScript(url: string): Promise<number> {
  return gzipSync(await (await fetch(url)).arrayBuffer()).length;
}
