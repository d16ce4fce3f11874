import type { Figure } from '../Figure';
import { measureChannel } from './channelFigures';
import { measureReplies } from './replyFigures';

/** Measures the doors, alarms and triggers of a large site, on a phone. */
export async function measureDoorFigures(pages: string): Promise<Figure[]> {
  return [...(await measureReplies(pages)), ...(await measureChannel(pages))];
}
