import type { Site } from './Site';
import type { Answer } from './steering';
import type { Visitor } from './visitors';

const headers = { 'Cache-Control': 'no-store' };

const EMPTY: Answer = { status: 204, headers };

/** A grey JPEG picture of one pixel. */
const PIXEL: Answer = {
  body: Buffer.from(
    '/9j/2wBDAAEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQH/wAALCAABAAEBAREA' +
      '/8QAFAABAAAAAAAAAAAAAAAAAAAAAP/EABQQAQAAAAAAAAAAAAAAAAAAAAD/2gAIAQEAAD8AP//Z',
    'base64',
  ),
  headers: { ...headers, 'Content-Type': 'image/jpeg' },
};

/** What comes in place of a live picture, and of the one at which a search stands, when there is none. */
export const answerNoFrame = ({ noFrame }: Site): Answer => (noFrame === 'pixel' ? PIXEL : EMPTY);

/** The same for a recorded time that was asked for by itself. The cameras take turns, in the order of their list. */
export function answerNoSingleFrame(site: Site, { recorder }: Visitor, data: URLSearchParams): Answer {
  const place = recorder.cameras.findIndex(({ id }) => `${id}` === data.get('camera'));
  return site.noFrame === 'mixed' && place % 2 === 1 ? PIXEL : answerNoFrame(site);
}
