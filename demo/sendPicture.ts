/*
 * Answers requests for live pictures, thumbnails and recorded pictures with JPEGs. Each request
 * first has the rights of the visitor's group checked, then finds its camera, draws the picture
 * and wraps it by `asFile`. A missing right throws, whereas a missing picture gives `undefined`,
 * which the caller has to handle.
 */
import { drawLivePicture, drawPicture, drawThumbnail } from './cameraPictures';
import { findCamera, findSendingCamera } from './findCamera';
import { asDownload } from './http';
import { notPermitted } from './Refusal';
import { isRecorded } from './recordings';
import { maySearch, mayWatch } from './rights';
import type { Camera } from './site/records';
import type { Answer } from './steering';
import type { Visitor } from './visitors';
import { thumbnailSize, wantedSize } from './wantedSize';

/** Gives nothing while the camera sends nothing. */
export async function sendLive(data: URLSearchParams, visitor: Visitor): Promise<Answer | undefined> {
  const camera = findLiveCamera(data, visitor);
  if (camera.signal?.lostAt !== undefined) return undefined;
  return asFile(data, await drawLivePicture(camera, visitor.recorder, wantedSize(data, camera)));
}

export async function sendThumbnail(data: URLSearchParams, visitor: Visitor): Promise<Answer> {
  // Unlike `sendLive`, this doesn't stop at a lost signal, so a thumbnail is drawn even then.
  const camera = findLiveCamera(data, visitor);
  return asFile(data, await drawThumbnail(camera, visitor.recorder, thumbnailSize(data, camera)));
}

function findLiveCamera(data: URLSearchParams, visitor: Visitor): Camera {
  if (!mayWatch(visitor.group)) throw notPermitted();
  return findSendingCamera(visitor, data);
}

/** Gives nothing where nothing was recorded. */
export async function sendRecorded(
  data: URLSearchParams,
  visitor: Visitor,
  time: Date,
): Promise<Answer | undefined> {
  if (!maySearch(visitor.group, 'cameras')) throw notPermitted();
  const camera = findCamera(visitor, data);
  // Asked before drawing, so that no picture is made for a time without a recording.
  if (!(await isRecorded(camera, visitor.recorder, time.getTime()))) return undefined;
  return asFile(data, await drawPicture(camera, visitor.recorder, time, wantedSize(data, camera)));
}

function asFile(data: URLSearchParams, jpeg: Buffer): Answer {
  // Without a name, or with an empty one, the spread below adds no header.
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
