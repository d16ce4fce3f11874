/*
 * Drives one live page through searches that end in different ways and reports what they leave
 * behind. Some rounds come first as preparation, then the timers of the page are counted, and the
 * remaining rounds run before they are counted again. Sessions and requests need no such baseline:
 * they are read once at the end.
 */
import { sum } from 'es-toolkit';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { countHeld } from '../countHeld';
import type { Figure } from '../Figure';
import { viewOf } from '../live/testRooms';
import { visitLive } from '../live/visitLive';
import { Searcher } from './Searcher';

/** Those that a search sends, and that could outlive it. */
const PATHS: readonly string[] = [
  urls.search,
  urls.metadata,
  urls.searchVideo,
  urls.searchStatus,
  urls.speed,
  urls.time,
];

/** What searches leave open on the web service and in the page, whatever ends them. */
export const measureSessions = (application: string): Promise<Figure[]> =>
  visitLive(application, ['testRoom'], viewOf(1), async (visit) => {
    await visit.page.emulateMedia({ reducedMotion: 'reduce' }); // pages that glide would take most of the time
    const searcher = new Searcher(visit);
    await searcher.repeat(5, () => searcher.reload());
    await searcher.repeat(2, () => searcher.restoreBackup());
    await searcher.repeat(2, () => searcher.seekTheOlderWay());
    await searcher.repeat(2, () => searcher.switchOffRecorder());

    // One ordinary search is left before the first count, so timers that the page keeps from then
    // on belong to the baseline and not to the difference.
    await searcher.repeat(1, () => searcher.leave());
    const before = await countHeld(visit.page);
    await searcher.repeat(5, () => searcher.pause());
    await searcher.repeat(10, () => searcher.leaveEarly());
    await searcher.repeat(5, () => searcher.failByHalf());
    await searcher.repeat(5, () => searcher.findNothing());
    await searcher.repeat(10, () => searcher.searchAnew());
    await searcher.repeat(20, () => searcher.leave());
    await searcher.repeat(123, () => searcher.goBack());
    const after = await countHeld(visit.page);

    // A request counts as left while it has no end. Fewer timers than before give 0, or they would
    // hide a session or request in the sum.
    const left = {
      sessions: searcher.countSessions(),
      requests: visit.installation.demo
        .requests()
        .filter(({ path, endedAt }) => PATHS.includes(path) && !endedAt).length,
      timers: Math.max(0, after.timers - before.timers),
    };
    return [
      {
        name: `sessions, requests and timers left by ${searcher.searches} searches that end in every way`,
        value: sum(Object.values(left)),
        limit: 0,
        unit: '',
        beside: Object.entries(left)
          .map(([name, count]) => `${name} ${count}`)
          .join(', '),
      },
      { name: 'sessions open while a search plays', value: searcher.mostSessions, limit: 2, unit: '' },
    ];
  });
