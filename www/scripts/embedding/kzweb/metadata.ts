import { type Reply, readRecord } from './replies';
import { askAndWait, type Callback, pairs } from './requests';
import { askOtherSite, createHandler } from './scriptCalls';

const TIMED_OUT = -2;

/**
 * What cameras have recorded, and why: by the camera's id, and there by a number.
 *
 * @param server a recorder's id, or a session
 */
export function metadata(
  server: string | number,
  cameraIds: readonly number[],
  start: Date,
  end: Date,
  callback?: Callback,
): Reply | 2 | -1 | -2 {
  if (Number(server) < 0) return -1;
  const query = {
    s: server,
    camera: cameraIds.filter((id) => id !== -1),
    start: kzweb.Date2IETF(start),
    end: kzweb.Date2IETF(end),
  };
  const path = `${kzweb.metadataURL}?${pairs(query)}`;
  if (kzweb.targetHost !== -1) return askOtherSite('processMetadata', path, callback);
  const answer = askAndWait(path);
  if (answer?.status === 408 || answer?.status === 504) return TIMED_OUT;
  return answer?.status === 200 ? (readRecord(answer.text) ?? -1) : -1;
}

export const processMetadata = createHandler((reply) => [reply]);
