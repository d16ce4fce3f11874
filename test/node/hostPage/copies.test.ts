/*
 * Loads the library twice into one page, points each copy at a web service of its own and compares
 * the names of the servers that they report.
 */
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import type { RecorderName } from '../../../demo/steering';
import { openPage } from '../openPages';

test('of two copies of the library in one page, each hears what its own web service has answered', async () => {
  const start = async (recorder: RecorderName) => {
    const demo = await DemoService.start({ version: '7.5.0.0', recorders: [recorder] });
    onTestFinished(() => demo.stop());
    return demo;
  };
  const demos = [await start('warehouse'), await start('depot')] as const;
  const page = await openPage(demos[0]);
  await page.evaluate('copies = []');
  // Both scripts set the same global `KZWEB2`, so a copy is kept before the next one replaces it.
  for (const _widget of demos) {
    await page.addScriptTag({ url: `${demos[0].url}scripts/kzweb2.js` });
    await page.evaluate('copies.push(KZWEB2)');
  }
  // Both copies ask at the same time, so that mixed-up answers would show. `Promise.all` keeps the
  // order of the addresses, whichever answer comes first.
  const names =
    await page.evaluate(`Promise.all(${JSON.stringify(demos.map(({ url }) => url))}.map((url, index) =>
    new Promise((resolve) => new copies[index].Service(url).getServers((_status, servers = []) =>
      resolve(servers.map(({ name }) => name))))))`);
  expect(names).toEqual([['Warehouse'], ['Harbour Depot']]);
});
