import { askAs, getWish } from '@brinmoor/chain/wish';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { withFields } from '../request/mediaAddress';
import type { FailedRequest } from '../request/Request';
import {
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  recordOf,
  type Sent,
  textOf,
  timeOf,
} from '../request/reading';
import { findById } from '../server/find';
import { idsOf, type RecordedInput, splitInputs } from '../server/inputs';
import { closerOf } from '../server/session';
import { ServiceVersion } from '../service/ServiceVersion';
import { Date2IETF } from '../util/dates';
import { type AudioDevice, type Camera, Metadata, MetadataInformation, MetadataItem } from '../video';

/** Asks when some cameras and microphones, all of one recorder, have recorded. Other inputs are left out. */
export function getMetadata(
  callback: Callback<[metadata: Metadata]>,
  inputs: readonly RecordedInput[],
  start: Date,
  end: Date,
): void {
  const { cameras, audioInputs } = splitInputs(inputs);
  const server = (cameras[0] ?? audioInputs[0])?.server;
  if (!server) {
    callback(new ResponseStatus(false, 'No items to search.'));
    return;
  }
  const read = (reply: Sent): [Metadata] => {
    const metadata = new Metadata(
      readTimelines(reply.cameras, cameras),
      readTimelines(reply.audio, audioInputs),
      start,
      end,
      textOf(reply.sessionId),
    );
    metadata.server ??= server; // a session without any timeline has to be ended too
    return [metadata];
  };
  const readOlder = (timelines: Sent) => read({ cameras: timelines });
  const endSession = closerOf(server);
  const close = ({ sessionId }: Sent) => endSession(sessionId);

  const wish = getWish(); // whoever has it may be gone when the version is known
  server.service.version((_status, _text, version) => {
    const isNewer = version !== undefined && hasSessions(version);
    const fields = {
      s: server.sessionId,
      ...(isNewer && { responseVersion: 2 }),
      camera: idsOf(cameras),
      audio: idsOf(audioInputs),
      start: Date2IETF(start),
      end: Date2IETF(end),
    };
    const path = withFields(urls.metadata, fields, ';');
    const request = { path, rank: 'urgent', takesLong: true } as const;
    askAs(wish, () => {
      if (isNewer) call(server.service, request, callback, read, { explain, close });
      else call(server.service, request, callback, readOlder, { explain });
    });
  });
}

/** Sessions and sound came with 2.11. A web service without a number is one in development, and has them. */
const hasSessions = (version: ServiceVersion): boolean =>
  version.equals(new ServiceVersion()) || !version.lessThan(new ServiceVersion(2, 11));

const stretchRecord = recordOf({ start: needed(timeOf), end: needed(timeOf), flags: numberOf });

/** They come as a list, or by their positions. */
const stretchesOf: Reader<Read<typeof stretchRecord>[]> = (sent, name) =>
  listOf(stretchRecord)(Object.values(sent ?? {}), name);

const timelineRecord = recordOf({ start: textOf, end: textOf, metadata: stretchesOf });

/** @param timelines by the id of each input */
function readTimelines<Input extends Camera | AudioDevice>(
  timelines: unknown,
  inputs: readonly Input[],
): MetadataInformation<Input>[] {
  return Object.entries(timelines ?? {}).flatMap(([id, entry]) => {
    const timeline = timelineRecord(entry); // in an older reply, `success` and its like stand among them
    if (!timeline) return [];
    const stretches = timeline.metadata?.map(({ start, end, flags }) => new MetadataItem(start, end, flags));
    return new MetadataInformation(findById(inputs, id), stretches, timeline.start, timeline.end);
  });
}

function explain({ status }: FailedRequest): string {
  if (status === 408 || status === 504) return 'A timeout has occurred requesting metadata.';
  return status === 403 ? 'No permission to search.' : GENERAL_ERROR;
}
