/** Takes the built application through the newcomer's journey in WebKit. Any error of the page fails. */
import { readFile, writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { inspect } from 'node:util';
import type { Plugin } from 'vite';
import { checkAccessibility } from './built/checkAccessibility';
import { getStarted, SIZES, type Visitor } from './built/newcomer';
import { serveFolder } from './built/serveBuild';
import { EnginePage } from './engines/EnginePage';
import { watchErrors } from './engines/insidePage.js';
import { makeWitness, seeMoving, startNumberedDemo } from './witness';

/** Watches errors and pictures from ahead of the start page's first script. Its policy forbids a script that stands in it. */
const watchFromStart: Plugin = {
  name: 'watch-from-start',
  configurePreviewServer({ middlewares }) {
    // Added directly and not in a returned function, this runs ahead of Vite's own handlers, which
    // would otherwise answer "/" with the unchanged file.
    middlewares.use(async ({ url }, response, next) => {
      // The function is sent as its source text, so it can use nothing from outside its own body.
      // The witness is put together for each request and so knows the demos started by then.
      if (url === '/watch.js')
        response
          .setHeader('Content-Type', 'text/javascript')
          .end(`(${watchErrors})(); ${await makeWitness()}`);
      else if (url === '/') {
        const html = await readFile('dist/index.html', 'utf8');
        response.setHeader('Content-Type', 'text/html');
        // With a string as pattern, replace changes only the first match, which puts the watcher
        // ahead of every other script.
        response.end(html.replace('<script', '<script src="watch.js"></script><script'));
      } else next();
    });
  },
};

/**
 * The address is declared further down, which works because comeBack is called only after the
 * server has started.
 */
const visitorOf = (page: EnginePage, size: string): Visitor => ({
  seeTitle: (name) => page.waitFor({ selector: 'h1, h2', name }),
  see: (name) => page.waitFor({ name }),
  tap: (name) => page.click({ selector: 'button, [role="button"]', name }),
  seeMoving: (camera) => seeMoving(page, camera),
  choose: (name) => page.click({ selector: 'nav *', name }),
  type: (name, text) => page.type({ name }, text),
  reload: () => page.reload(),
  async comeBack() {
    await page.goto(`${address}compatibilityError.html`);
    await page.goto(address);
  },
  async look(name) {
    await checkAccessibility(page);
    if (!process.env.SCREENSHOTS) return;
    await writeFile(`${process.env.SCREENSHOTS}/webkit-${size}-${name}.png`, await page.screenshot());
  },
});

const demo = await startNumberedDemo({ protocol: 'https', recorders: ['northGate'] });
const { address, close } = await serveFolder(resolve('dist'), [watchFromStart]);
const problems: string[] = [];

try {
  for (const [name, size] of Object.entries(SIZES)) {
    await EnginePage.use('webkit', size, async (page) => {
      await page.goto(address);
      // A journey that breaks off is noted and not thrown, so the errors of its page are still
      // listed and the next size still gets its turn.
      await getStarted(visitorOf(page, name), new URL(demo.url).host, name).catch((error) =>
        problems.push(`${name}: ${inspect(error)}`),
      );
      for (const error of await page.listErrors()) problems.push(`${name}: ${error}`);
    });
  }
} finally {
  await close();
  await demo.stop();
}

for (const problem of problems) console.error(problem);
console.log(`Built application in WebKit: ${problems.length === 0 ? 'no' : problems.length} problems.`);
// Reached only after both servers have stopped. One problem in either size is enough for exit code
// 1.
process.exit(problems.length === 0 ? 0 : 1);
