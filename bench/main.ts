/** Measures what the application promises, and fails when a promise is not kept. */
import { measureBrowserFigures } from './browserFigures';
import { measureDemoFigures } from './demoFigures';
import { isKept, printFigures } from './Figure';

const figures = [...(await measureBrowserFigures()), ...(await measureDemoFigures())];
printFigures(figures);
process.exit(figures.every(isKept) ? 0 : 1);
