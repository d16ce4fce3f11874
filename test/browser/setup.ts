/** Runs before every file of browser tests. Texts stay English, since no language is set. */
import '../../www/css/base.css';
import '../../www/scripts/globals';
import './keepClocks';
import { beforeAll } from 'vitest';
import { bringToFront } from './bringToFront';

beforeAll(bringToFront);
