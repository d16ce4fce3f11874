/** Runs before every file of browser tests of the browser client. Texts stay English, since there is no catalogue. */
import '../../www/css/advanced.css';
import './keepClocks';
import './showWholePage';
import { afterEach, beforeAll } from 'vitest';
import { bringToFront } from './bringToFront';
import { closeDialogs } from './closeDialogs';
import { takeMouseAway } from './takeMouseAway';

beforeAll(bringToFront);
beforeAll(takeMouseAway);
afterEach(closeDialogs);
