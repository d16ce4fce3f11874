import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

/** The tests of what stands in `dist/`. They run apart from all others, since they keep a machine busy by themselves. */
export default defineConfig({
  test: {
    include: ['test/node/built/*.built.ts'],
    testTimeout: 0, // every wait has a limit of its own, and the number of steps is not known beforehand
    hookTimeout: 60_000,
    maxWorkers: '50%', // each has a browser and a demo of its own, which need a core as well
    maxConcurrency: availableParallelism(),
  },
});
