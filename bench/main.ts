/** Measures what the application promises, and fails when a promise is not kept. Arguments choose what to measure. */
import { runSections } from './runSections';
import { sections } from './sections';
import { servePages } from './servePages';

const chosen = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(sections);
const pages = await servePages();
const failures = await runSections(sections, chosen, pages.url, console.log);
await pages.close();
console.log(failures.length > 0 ? `\nWhat went wrong:\n${failures.join('\n')}` : '\nEvery promise is kept.');
process.exit(failures.length > 0 ? 1 : 0);
