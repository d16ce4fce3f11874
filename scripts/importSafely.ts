import { resolve } from 'node:path';
import type { Plugin } from 'vite';

/** The build tool's own way, which asks browsers for modules that they may never ask for again. */
const REPLACED = /^\0vite\/preload-helper\.js$/;

/** Has a build carry out each `import()` by `www/scripts/importSafely.ts`, also those of libraries. */
export function importSafely(): Plugin {
  const place = JSON.stringify(resolve('www/scripts/importSafely.ts'));
  return {
    name: 'import-safely',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          // A module that needs no other would come without a list, and so without its own name.
          resolveDependencies: (file, needed, { hostType }) =>
            hostType === 'js' && needed.length === 0 ? [file] : needed,
        },
      },
    }),
    load: {
      filter: { id: REPLACED },
      handler: () => `export { importSafely as __vitePreload } from ${place};`,
    },
  };
}
