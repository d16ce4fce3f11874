/*
 * Compares the cost of sixteen playing panels with that of a bare loop given the same service and
 * panel count, then counts what the client's frames do to the document. Costs and counts come from
 * separate runs through playAlone, which all use the test rooms and the web root that is set
 * first.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { pages as clientPages } from '../../../www/scripts/api-v2/head/pages';
import type { Figure } from '../../Figure';
import { compareCosts, readCost } from '../../live/compareCosts';
import { playAlone } from '../../live/playAlone';
import { withTestRooms } from '../../live/testRooms';
import { readProbe } from '../../start/Installation';

const PANELS = 16;

/** Milliseconds: long enough for some ticks of every clock. */
const WATCHING_TIME = 5000;

type FrameWork = { frames: number; layouts: number; changes: number };

/** What sixteen panels show and cost, with the text and the status frame of each. */
export const measurePlaying = (folder: string, pages: string): Promise<Figure[]> =>
  withTestRooms(async (demo) => {
    demo.setWebRoot(folder);
    const query = new URLSearchParams({ service: demo.url, panels: `${PANELS}`, kind: 'http-polling-jpeg' });
    // The end of the range is left out, so PANELS + 1 gives the cameras 1 to 16.
    const client = `${demo.url}${clientPages.advanced}#${writeCameraAddress('20', range(1, PANELS + 1))}`;
    const costs = await compareCosts("the browser client's sixteen panels against the bare loop", {
      rival: () => playAlone(`${pages}video/bare.html?${query}`, '', (tab) => readCost(tab)),
      own: () => playAlone(client, '', (tab) => readCost(tab)),
    });
    const { frames, layouts, changes } = await playAlone(
      client,
      await readProbe('advanced/frameWork'),
      async (tab) => {
        // Only the difference of two reads belongs to the watched time: 300 frames before and 450
        // after give 150.
        const read = () => tab.evaluate<FrameWork>('({ ...frameWork })');
        const before = await read();
        await sleep(WATCHING_TIME);
        const after = await read();
        return {
          frames: after.frames - before.frames,
          layouts: after.layouts - before.layouts,
          changes: after.changes - before.changes,
        };
      },
    );
    const name = `times that ${frames} frames changed the document or asked for its layout`;
    return [...costs, { name, value: layouts + changes, limit: 0, unit: '' }];
  });
