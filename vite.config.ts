import { cp } from 'node:fs/promises';
import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

/** What the application fetches while it runs, by address and not by import. */
const FETCHED_FOLDERS = ['locale', 'licenses'];

function copyFetchedFolders(): Plugin {
  return {
    name: 'copy-fetched-folders',
    apply: 'build',
    async writeBundle({ dir }) {
      if (!dir) return;
      for (const folder of FETCHED_FOLDERS) {
        await cp(resolve('www', folder), resolve(dir, folder), { recursive: true });
      }
    },
  };
}

export default defineConfig({
  root: 'www',
  base: './', // the phone's web view opens the built page from a file address
  publicDir: false,
  plugins: [react(), copyFetchedFolders()],
  build: {
    outDir: resolve('dist'),
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: { input: { main: resolve('www/index.html') } },
  },
});
