/*
 * Compares the cost of playing a search in the application with that of the same cameras on the
 * renderer's page. The demo service is first given recordings with many events, then both pages
 * play for a minute side by side. What they use becomes two figures: the components drawn, and the
 * ratio of processor times.
 */
import { range } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { scatterStretches } from '../../demo/scatterStretches';
import { FLAG_FREE_RUN } from '../../www/scripts/api-v2/head/metadataFlags';
import type { Figure } from '../Figure';
import { readCost } from '../live/compareCosts';
import { playAlone } from '../live/playAlone';
import { SEARCHED, SearchTab } from './SearchTab';

const PANELS = 4;
const EVENTS = 100_000;
const SECONDS = 60;
const MINUTE = 60_000;

/** Milliseconds from the start of the search in which each camera has recorded without a reason, so that no border changes. */
const CALM = 10 * MINUTE;

/** What it costs to play recordings with all that lies around them, and at the same time on the renderer's page. */
export async function measurePlaying(
  application: string,
  pages: string,
  demo: DemoService,
): Promise<Figure[]> {
  const start = Date.now() - SEARCHED;
  // Reaches from ten minutes before the start to ten minutes after it. The 25,000 events of each
  // camera are scattered only behind that, so they fill the timeline without being reached in the
  // minute measured.
  const calm = { start: start - CALM, end: start + CALM, flags: FLAG_FREE_RUN };
  for (const camera of range(1, PANELS + 1)) {
    const others = scatterStretches(camera, EVENTS / PANELS, calm.end, start + SEARCHED);
    demo.setRecordings(20, { camera }, [calm, ...others]);
  }
  const span = { start: new Date(start).toISOString(), end: new Date(start + CALM).toISOString() };
  const query = new URLSearchParams({ service: demo.url, panels: `${PANELS}`, ...span });
  // Both run at the same time, so that whatever else slows the machine weighs on both.
  const [search, rival] = await Promise.all([
    SearchTab.use(application, demo, PANELS, async ({ tab }) => {
      // Counting starts only here, so what was drawn while the search opened and settled is left
      // out.
      await tab.evaluate('noteDrawn()');
      const cost = await readCost(tab, SECONDS);
      return { ...cost, ...(await tab.evaluate<{ components: number }>('takeDrawn()')) };
    }),
    playAlone(`${pages}video/players.html?${query}`, '', (tab) => readCost(tab, SECONDS)),
  ]);
  // A clock that is drawn once a second makes 60 drawings; the limit of 61 leaves room for one
  // more at the edge of the minute.
  return [
    {
      name: `components drawn in a minute of ${PANELS} cameras with ${EVENTS} events: the clock alone`,
      value: search.components,
      limit: SECONDS + 1,
      unit: '',
    },
    {
      name: "processor time of such a search, against the renderer's page",
      value: search.processorTime / rival.processorTime,
      limit: 1.2,
      unit: '×',
      beside: `${search.processorTime.toFixed(2)} : ${rival.processorTime.toFixed(2)}, with ${search.frames.toFixed()} and ${rival.frames.toFixed()} frames a second`,
    },
  ];
}
