/** Runs before every file of browser tests. Texts stay English, since no language is set. */
import '../../www/css/base.css';
import '../../www/scripts/globals';
import './keepClocks';
import './showWholePage';
import { beforeAll, beforeEach } from 'vitest';
import { bringToFront } from './bringToFront';
import { takeMouseAway } from './takeMouseAway';

beforeAll(bringToFront);
beforeAll(takeMouseAway);

/** The mobile client logs out of whatever a test switches off or deletes, also where it uses stores alone. */
beforeEach(async ({ task }) => {
  if (task.file.name.includes('/ovra.app.bundle/')) {
    await import('../../www/scripts/ovra.app.bundle/utils/managers/logouts');
  }
});
