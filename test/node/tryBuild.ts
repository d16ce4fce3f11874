/** Serves the built application and a demo web service, and opens them as a user would. Any console error fails. */
import { chromium } from 'playwright';
import { preview } from 'vite';
import { DemoService } from '../../demo/DemoService';
import { findChromium } from '../../scripts/chromium.mjs';

const SIZES = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1024, height: 768 },
  desktop: { width: 1440, height: 900 },
};

/** Runs in the page. */
const HAS_EVERY_PICTURE =
  '[...document.images].every(({ complete, naturalWidth }) => complete && naturalWidth > 0)';

// The client tries HTTPS first, and a browser counts every try that fails as an error.
const demo = await DemoService.start({ protocol: 'https' });
const client = await preview({ preview: { host: '127.0.0.1', port: 0 }, logLevel: 'warn' });
const browser = await chromium.launch({ executablePath: findChromium() });
const problems: string[] = [];

try {
  const [address] = client.resolvedUrls?.local ?? [];
  for (const [device, viewport] of Object.entries(SIZES)) {
    const page = await browser.newPage({ viewport, locale: 'de-DE', ignoreHTTPSErrors: true });
    page.on('console', (message) => {
      if (message.type() === 'error') problems.push(`${device}: ${message.text()}`);
    });
    page.on('pageerror', (error) => problems.push(`${device}: ${error.stack ?? error.message}`));
    await page.goto(`${address}?service=${encodeURIComponent(demo.url)}`);

    // Every camera of the site is listed, and the pictures have arrived.
    await page.getByRole('img', { name: 'Front door' }).waitFor();
    await page.waitForFunction(HAS_EVERY_PICTURE);
    // The catalogues are fetched by address: without them everything would be English, and nobody would be told.
    const text = await page.evaluate("KZ._('Close')");
    if (text !== 'Schließen') problems.push(`${device}: The German texts are missing.`);
    if (process.env.SCREENSHOTS) await page.screenshot({ path: `${process.env.SCREENSHOTS}/${device}.png` });
    await page.close();
  }
} finally {
  await browser.close();
  await client.close();
  await demo.stop();
}

for (const problem of problems) console.error(problem);
console.log(`Built application: ${problems.length === 0 ? 'no problems' : `${problems.length} problems`}.`);
process.exit(problems.length === 0 ? 0 : 1);
