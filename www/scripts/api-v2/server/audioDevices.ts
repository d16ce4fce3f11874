import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, listOf } from '../request/call';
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
    listOf(audio).map(
      ({ id, name, enabled, input, output, format, frequency, isSearchOnly }) =>
        new AudioDevice(server, id, name, enabled, input, output, format, frequency, isSearchOnly),
    ),
  ];
  const answer: Callback<[AudioDevice[]]> = (status, devices) => {
    if (devices) callback(status, devices);
    else callback(new ResponseStatus(false, GENERAL_ERROR)); // what the recorder says here is not for users
  };
  call(server.service, { path: urls.audio, data: { s: server.sessionId, output: 'json' } }, answer, read);
}
