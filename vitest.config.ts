import { availableParallelism } from 'node:os';
import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromiumShell } from './scripts/chromium.mjs';
import { iconFont } from './scripts/iconFont/iconFont.ts';
import { bundleClientLibrary } from './test/node/bundleClientLibrary';
import { demoCommands } from './test/node/demoCommands';

/** For machines that do much else meanwhile: a test that waits for what it needs is no slower for it. */
const PATIENCE = { testTimeout: 120_000, hookTimeout: 120_000, expect: { poll: { timeout: 40_000 } } };

/** A microphone that beeps, which everybody may use, and sound without a tap. */
const SOUND = [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  '--autoplay-policy=no-user-gesture-required',
];

/** Without windows, the browser would fit the edges of glyphs to its pixels, as no user sees them. */
const WHOLE_GLYPHS = '--font-render-hinting=none';

/**
 * How many test files run at once. Each has a browser, and most have web services beside it: one for each core would save
 * no time, and make every one of them wait. `--maxWorkers` doesn't reach the browser. The number holds for each project, so
 * their `groupOrder` has them run one after another.
 */
const maxWorkers = Number(process.env.TEST_WORKERS) || Math.ceil(availableParallelism() * 0.6);

/** Made anew for each project, since Vitest writes the name of the project into it. */
const createBrowser = () => ({
  enabled: true,
  headless: true,
  connectTimeout: 180_000, // it starts beside much other work
  screenshotFailures: false,
  provider: playwright({
    launchOptions: { executablePath: findChromiumShell(), args: [...SOUND, WHOLE_GLYPHS] },
  }),
  instances: [{ browser: 'chromium' as const }],
  commands: demoCommands,
});

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...PATIENCE,
          name: 'node',
          maxWorkers,
          sequence: { groupOrder: 0 },
          environment: 'node',
          include: ['demo/**/*.test.ts', 'test/node/**/*.test.ts', 'scripts/**/*.test.ts'],
        },
      },
      {
        plugins: [react(), iconFont(), bundleClientLibrary()],
        optimizeDeps: {
          // Found only while tests run, they would make the page load again in the middle of one.
          include: [
            '@floating-ui/dom',
            '@use-gesture/react',
            '@dnd-kit/core',
            '@tanstack/react-virtual',
            'es-toolkit',
            'react',
            'react-calendar',
            'react-dom',
            'react-dom/client',
            'react/jsx-dev-runtime',
          ],
        },
        test: {
          ...PATIENCE,
          name: 'browser',
          maxWorkers,
          sequence: { groupOrder: 1 },
          include: ['www/**/*.test.{ts,tsx}', 'packages/**/*.test.{ts,tsx}'],
          exclude: ['www/scripts/advanced'],
          setupFiles: ['test/browser/setup.ts'],
          browser: createBrowser(),
        },
      },
      {
        plugins: [iconFont(), bundleClientLibrary()],
        cacheDir: 'node_modules/.vite/advanced',
        optimizeDeps: {
          include: [
            '@floating-ui/dom',
            'lit-html',
            'lit-html/directives/if-defined.js',
            'lit-html/directives/live.js',
            'lit-html/directives/ref.js',
            'lit-html/directives/repeat.js',
            'lit-html/directives/style-map.js',
            'mediabunny',
          ],
        },
        test: {
          ...PATIENCE,
          name: 'advanced',
          maxWorkers,
          sequence: { groupOrder: 2 },
          include: ['www/scripts/advanced/**/*.test.ts'],
          setupFiles: ['test/browser/setupAdvanced.ts'],
          browser: createBrowser(),
        },
      },
    ],
  },
});
