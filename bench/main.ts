/** Measures what the application promises, and fails when a promise is not kept. Arguments choose what to measure. */
import { measureBrowserClientFigures } from './advanced/browserClientFigures';
import { measureBrowserClientLiveFigures } from './advanced/live/liveFigures';
import { measureBrowserClientSearchFigures } from './advanced/search/searchFigures';
import { measureClientFigures } from './client/clientFigures';
import { measureDemoFigures } from './demoFigures';
import { measureDoorFigures } from './doors/doorFigures';
import { measureEventFigures } from './events/eventFigures';
import { type Figure, isKept, printFigures } from './Figure';
import { measureListFigures } from './lists/listFigures';
import { measureLiveFigures } from './live/liveFigures';
import { measureSearchFigures } from './search/searchFigures';
import { servePages } from './servePages';
import { measureSettingsFigures } from './settings/settingsFigures';
import { measureSoundFigures } from './sound/soundFigures';
import { measureStartFigures } from './start/startFigures';
import { measureTourFigures } from './tours/tourFigures';
import { measureEnduranceFigures } from './video/enduranceFigures';
import { measureEngineFigures } from './video/engineFigures';
import { measureVideoFigures } from './video/videoFigures';

const measurements: Record<string, (pages: string) => Promise<Figure[]>> = {
  client: measureClientFigures,
  browser: measureBrowserClientFigures,
  'browser-live': measureBrowserClientLiveFigures,
  'browser-search': measureBrowserClientSearchFigures,
  start: measureStartFigures,
  lists: measureListFigures,
  live: measureLiveFigures,
  search: measureSearchFigures,
  settings: measureSettingsFigures,
  sound: measureSoundFigures,
  tours: measureTourFigures,
  doors: measureDoorFigures,
  events: measureEventFigures,
  demo: measureDemoFigures,
  video: measureVideoFigures,
  engines: measureEngineFigures,
  endurance: measureEnduranceFigures,
};

const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(measurements);
const pages = await servePages();
const figures: Figure[] = [];
for (const name of chosen) {
  const measure = measurements[name];
  if (!measure)
    throw new Error(`There is no "${name}"; choose from ${Object.keys(measurements).join(', ')}.`);
  console.log(`Measuring ${name} ...`);
  figures.push(...(await measure(pages.url)));
}
await pages.close();
printFigures(figures);
process.exit(figures.every(isKept) ? 0 : 1);
