import type { Tell } from '../runSections';
import { measureChannel } from './channelFigures';
import { measurePolls } from './pollFigures';
import { measureReplies } from './replyFigures';
import { measureTaps } from './tapFigures';

/** Measures the doors, alarms and triggers of a large site, on a phone. */
export async function measureDoorFigures(tell: Tell, pages: string): Promise<void> {
  await tell(measureReplies(pages)); // times the main thread, and so has the machine to itself
  await Promise.all([measurePolls(pages), measureTaps(pages), measureChannel(pages)].map(tell));
}
