/** Runs before every file of browser tests. Texts stay English, since no language is set. */
import '../../www/css/base.css';
import '../../www/scripts/globals';
import './keepClocks';
import { beforeAll, beforeEach } from 'vitest';
import { utils } from 'vitest/browser';
import { bringToFront } from './bringToFront';

// An element that isn't found may lie deep in a page: whoever reads that only once wants to see what was there.
utils.configurePrettyDOM({ maxDepth: 40, maxLength: 20_000 });

beforeAll(bringToFront);

/** The mobile client logs out of whatever a test switches off or deletes, also where it uses stores alone. */
beforeEach(async ({ task }) => {
  if (task.file.name.includes('/ovra.app.bundle/')) {
    await import('../../www/scripts/ovra.app.bundle/utils/managers/logouts');
  }
});
