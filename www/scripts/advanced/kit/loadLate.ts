import { Logger } from '../core/log';
import { _ } from '../core/texts';
import { askToConfirm } from './modal/askToConfirm';

const logger = Logger.getLogger('Client');

/** Milliseconds between two attempts to load what somebody waits for. */
const PAUSE = 5000;

/** Whether the user has been offered a new page since they have last wanted something. */
let isOffered = false;
let question: AbortController | undefined;

/**
 * Loads what the first screen can do without, by an `import()`. All that comes late comes by a function of this file. Where it
 * fails, it gives nothing, and the next use tries again.
 */
export function loadLate<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  isOffered = false;
  return loadQuietly(load);
}

/** Does so for what has a place on the screen, and tries again until that is there, or nobody wants it any more. */
export async function loadPersistently<Part>(
  load: () => Promise<Part>,
  isWanted: () => boolean = () => true,
  onFailure?: () => void,
): Promise<Part | undefined> {
  let part = await loadLate(load);
  while (!part && isWanted()) {
    onFailure?.();
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    if (isWanted()) part = await loadQuietly(load);
  }
  return part;
}

/** Does so for what nobody has asked for, or what comes again and again: that a new page is needed is told once. */
export async function loadQuietly<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  try {
    return await load();
  } catch (error) {
    logger.error('A part of the client could not be loaded.', error);
    return undefined;
  }
}

/** Lets the user decide about it where nothing else helps, as after an update of the web service. */
export function offerNewPage(): void {
  if (isOffered) return;
  isOffered = true;
  question?.abort();
  question = new AbortController();
  const text = _('A part of this page is missing, perhaps since an update. Load this page anew now?');
  askToConfirm(text, () => location.reload(), undefined, { until: question.signal });
}
