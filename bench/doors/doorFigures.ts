import type { Figure } from '../Figure';
import { measureChannel } from './channelFigures';
import { measurePolls } from './pollFigures';
import { measureReplies } from './replyFigures';
import { measureTaps } from './tapFigures';

/** Measures the doors, alarms and triggers of a large site, on a phone. */
export async function measureDoorFigures(pages: string): Promise<Figure[]> {
  return [
    ...(await measureReplies(pages)),
    ...(await measurePolls(pages)),
    ...(await measureTaps(pages)),
    ...(await measureChannel(pages)),
  ];
}
