import { cp } from 'node:fs/promises';
import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { refuseOldBrowsers } from './scripts/browsers/refuseOldBrowsers.ts';
import { buildTarget } from './scripts/browsers/targets.ts';
import { buildBrowserClient } from './scripts/buildBrowserClient.ts';
import { chunks } from './scripts/chunks.ts';
import { buildClassicScripts, serveClassicScripts } from './scripts/classicScripts.ts';
import { iconFont } from './scripts/iconFont/iconFont.ts';
import { importSafely } from './scripts/importSafely.ts';
import { leaveOutUnused } from './scripts/leaveOutUnused.ts';
import { serveLicenses, writeLicenses } from './scripts/licenses/licenses.ts';
import { noteLibraries } from './scripts/licenses/noteLibraries.ts';
import { preloadApplication } from './scripts/preloadApplication.ts';

/** What is fetched by address and not by import, and so is delivered as it stands. */
const FETCHED = [
  'locale',
  'partials', // for windows that an update finds open: earlier versions fetch them
  'sounds',
  'static',
  'scripts/startPages',
  'css/servicePages',
  'css/tokens.css',
];

function copyFetched(): Plugin {
  return {
    name: 'copy-fetched',
    apply: 'build',
    async writeBundle({ dir }) {
      if (!dir) return;
      for (const path of FETCHED) {
        await cp(resolve('www', path), resolve(dir, path), { recursive: true });
      }
    },
  };
}

/** A store or an action set that loads twice would exist twice: after a change of one the page starts afresh. */
function reloadForStores(): Plugin {
  return {
    name: 'reload-for-stores',
    hotUpdate({ file }) {
      if (this.environment.name !== 'client' || !/\/(actions|stores|libs)\//.test(file)) return;
      this.environment.hot.send({ type: 'full-reload' });
      return [];
    },
  };
}

/** The folders of the packages whose code the builds below have bundled. */
const libraries = new Set<string>();

export default defineConfig({
  root: 'www',
  base: './', // the phone's web view opens the built page from a file address
  publicDir: false,
  // Libraries that only the pages beside the application use would be found late, and make such a page load again.
  optimizeDeps: { entries: ['*.html'] },
  plugins: [
    react(),
    iconFont(),
    reloadForStores(),
    importSafely(),
    copyFetched(),
    refuseOldBrowsers('compatibilityError.html?err=2'),
    preloadApplication(),
    noteLibraries(libraries),
    buildClassicScripts([noteLibraries(libraries)]),
    serveClassicScripts(),
    buildBrowserClient([noteLibraries(libraries)]),
    writeLicenses(libraries),
    serveLicenses(),
  ],
  build: {
    target: buildTarget,
    outDir: resolve('dist'),
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: {
      output: { codeSplitting: { groups: chunks } },
      ...leaveOutUnused('/api-v2/', '/packages/renderer/'),
      input: {
        main: resolve('www/index.html'),
        compatibilityError: resolve('www/compatibilityError.html'),
        error: resolve('www/error.html'),
      },
    },
  },
});
