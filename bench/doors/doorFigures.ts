import type { Figure } from '../Figure';
import { measureChannel } from './channelFigures';
import { measurePolls } from './pollFigures';
import { measureReplies } from './replyFigures';
import { measureTaps } from './tapFigures';

/** Measures the doors, alarms and triggers of a large site, on a phone. */
export async function measureDoorFigures(pages: string): Promise<Figure[]> {
  const replies = await measureReplies(pages); // times the main thread, and so has the machine to itself
  const counts = await Promise.all([measurePolls(pages), measureTaps(pages), measureChannel(pages)]);
  return [...replies, ...counts.flat()];
}
