/** The renderer's own page, with a meter attached. */
import '../../../www/css/base.css';
import { probe } from '../../../packages/renderer/page/probe';
import { noteFrame, offerSeek } from './meter';

probe.onFrame = (time) => noteFrame(time.getTime());
offerSeek((time) => probe.seek?.(time));
await import('../../../packages/renderer/page/main');
