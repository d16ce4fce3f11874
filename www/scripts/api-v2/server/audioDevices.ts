import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { recordsOf } from '../request/damagedReply';
import { GENERAL_ERROR } from '../request/errorText';
import type { Server } from '../Server';
import { AudioDevice } from '../video';

type AudioReply = {
  audio?: {
    id: ItemId;
    name?: string;
    enabled?: boolean;
    input?: boolean;
    output?: boolean;
    format?: number;
    frequency?: number;
    isSearchOnly?: boolean;
  }[];
};

export function getAudioDevices(server: Server, callback: Callback<[AudioDevice[]]>): void {
  const read = ({ audio }: AudioReply): [AudioDevice[]] => [
    recordsOf(listOf(audio)).map(
      ({ id, name, enabled, input, output, format, frequency, isSearchOnly }) =>
        new AudioDevice(server, id, name, enabled, input, output, format, frequency, isSearchOnly),
    ),
  ];
  const request = { path: urls.audio, data: { s: server.sessionId, output: 'json' } };
  call(server.service, request, callback, read, { list: 'audio', refusalText: GENERAL_ERROR });
}
