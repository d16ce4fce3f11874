import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { withFields } from '../request/mediaAddress';
import type { FailedRequest } from '../request/Request';
import { findById } from '../server/find';
import { idsOf, type RecordedInput, splitInputs } from '../server/inputs';
import { ServiceVersion } from '../service/ServiceVersion';
import { Date2IETF, IETF2Date } from '../util/dates';
import { type AudioDevice, type Camera, Metadata, MetadataInformation, MetadataItem } from '../video';

type StretchReply = { start: string; end: string; flags: number };

/** By the id of each input. The stretches come as a list, or by their positions. */
export type TimelinesReply = Record<
  string,
  { start?: string; end?: string; metadata?: StretchReply[] | Record<string, StretchReply> }
>;

type MetadataReply = { sessionId?: ItemId; cameras?: TimelinesReply; audio?: TimelinesReply };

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
  const read = (reply: MetadataReply): [Metadata] => {
    const metadata = new Metadata(
      readTimelines(reply.cameras, cameras),
      readTimelines(reply.audio, audioInputs),
      start,
      end,
      `${reply.sessionId ?? ''}`,
    );
    metadata.server ??= server; // a session without any timeline has to be ended too
    return [metadata];
  };
  const readOlder = (timelines: TimelinesReply) => read({ cameras: timelines });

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
    const request = { path: withFields(urls.metadata, fields, ';') };
    if (isNewer) call(server.service, request, callback, read, { explain });
    else call(server.service, request, callback, readOlder, { explain });
  });
}

/** Sessions and sound came with 2.11. A web service without a number is one in development, and has them. */
const hasSessions = (version: ServiceVersion): boolean =>
  version.equals(new ServiceVersion()) || !version.lessThan(new ServiceVersion(2, 11));

function readTimelines<Input extends Camera | AudioDevice>(
  timelines: TimelinesReply | undefined,
  inputs: readonly Input[],
): MetadataInformation<Input>[] {
  // In an older reply, `success` and its like stand among them.
  const entries = Object.entries(timelines ?? {}).filter(([, entry]) => entry && typeof entry === 'object');
  return entries.map(([id, { start, end, metadata }]) => {
    const stretches = Object.values(metadata ?? {}).map(
      (stretch) => new MetadataItem(IETF2Date(stretch.start), IETF2Date(stretch.end), stretch.flags),
    );
    return new MetadataInformation(findById(inputs, id), stretches, start, end);
  });
}

function explain({ status }: FailedRequest): string {
  if (status === 408 || status === 504) return 'A timeout has occurred requesting metadata.';
  return status === 403 ? 'No permission to search.' : GENERAL_ERROR;
}
