/** Measures what the application promises, and fails when a promise is not kept. Arguments choose what to measure. */
import { type Figure, isKept, printFigures } from './Figure';
import { sections } from './sections';
import { servePages } from './servePages';

const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(sections);
const pages = await servePages();
const figures: Figure[] = [];
for (const name of chosen) {
  const measure = sections[name];
  if (!measure) throw new Error(`There is no "${name}"; choose from ${Object.keys(sections).join(', ')}.`);
  console.log(`Measuring ${name} ...`);
  figures.push(...(await measure(pages.url)));
}
await pages.close();
printFigures(figures);
process.exit(figures.every(isKept) ? 0 : 1);
