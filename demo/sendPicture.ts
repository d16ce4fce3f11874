import { drawLivePicture, drawPicture, drawThumbnail } from './cameraPictures';
import { findCamera, findSendingCamera } from './findCamera';
import { asDownload } from './http';
import type { Span } from './pictures/motion';
import { notPermitted, Refusal } from './Refusal';
import { isRecorded } from './recordings';
import { mayLive, maySearch } from './rights';
import type { Camera } from './site/records';
import type { Answer } from './steering';
import type { Visitor } from './visitors';
import { thumbnailSize, wantedSize } from './wantedSize';

export const NOTHING_RECORDED: Answer = { status: 204, headers: { 'Cache-Control': 'no-store' } };

/** A search or a timeline gives no pictures of another time. */
export const isWithin = ({ start, end }: Span, time: Date): boolean => start <= +time && +time <= end;

export async function sendLive(data: URLSearchParams, visitor: Visitor): Promise<Answer> {
  const camera = findLiveCamera(data, visitor);
  if (camera.signal?.lostAt !== undefined) throw new Refusal('No video', 503);
  return asFile(data, await drawLivePicture(camera, visitor.recorder, wantedSize(data, camera)));
}

export async function sendThumbnail(data: URLSearchParams, visitor: Visitor): Promise<Answer> {
  const camera = findLiveCamera(data, visitor);
  return asFile(data, await drawThumbnail(camera, visitor.recorder, thumbnailSize(data, camera)));
}

function findLiveCamera(data: URLSearchParams, visitor: Visitor): Camera {
  if (!mayLive(visitor.group, 'cameras')) throw notPermitted();
  return findSendingCamera(visitor, data);
}

export async function sendRecorded(data: URLSearchParams, visitor: Visitor, time: Date): Promise<Answer> {
  if (!maySearch(visitor.group, 'cameras')) throw notPermitted();
  const camera = findCamera(visitor, data);
  if (!(await isRecorded(camera, visitor.recorder, time.getTime()))) return NOTHING_RECORDED;
  return asFile(data, await drawPicture(camera, visitor.recorder, time, wantedSize(data, camera)));
}

function asFile(data: URLSearchParams, jpeg: Buffer): Answer {
  const name = data.get('download');
  return {
    body: jpeg,
    headers: {
      'Content-Type': 'image/jpeg',
      'Cache-Control': 'no-store',
      ...(name && asDownload(name)),
    },
  };
}
