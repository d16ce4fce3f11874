import { resolve } from 'node:path';
import { afterAll } from 'vitest';
import { serveBuild } from './serveBuild';

/** What stands in `dist/`, served to a browser of its own, for all tests of the file that imports this. */
export const build = await serveBuild(resolve('dist'));
afterAll(build.close);
