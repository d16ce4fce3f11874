import { utils } from 'vitest/browser';

// An element that isn't found may lie deep in a page: whoever reads that only once wants to see what was there.
utils.configurePrettyDOM({ maxDepth: 40, maxLength: 20_000 });
