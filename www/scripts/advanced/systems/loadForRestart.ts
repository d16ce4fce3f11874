import { loadPersistently } from '../kit/loadLate';

/** Milliseconds after which nothing of the start waits for its turn any more. */
const START_TIME = 60_000;

const load = () =>
  Promise.all([
    import('../../api-v2/server/awaitRecorder'),
    import('../../api-v2/server/statusInParts'),
    import('./LoginQuestions'),
    import('./tellOfAbsence'),
  ]);

/**
 * Loads, after the start, what brings a system back that is silent or refuses everything for a while, as after a restart. An update
 * of the web service removes these files, and nobody may be there to load the page anew.
 */
export const loadForRestart = (): void => void setTimeout(() => loadPersistently(load), START_TIME);
