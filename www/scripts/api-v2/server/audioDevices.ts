import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { flagOf, idOf, needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';
import { AudioDevice } from '../video';

const audioRecord = recordOf({
  id: needed(idOf),
  name: textOf,
  enabled: flagOf,
  input: flagOf,
  output: flagOf,
  format: numberOf,
  frequency: numberOf,
  isSearchOnly: flagOf,
});

export function getAudioDevices(server: Server, callback: Callback<[AudioDevice[]]>): void {
  const read = (reply: Sent): [AudioDevice[]] => [
    readList(reply, 'audio', audioRecord).map(
      ({ id, name, enabled, input, output, format, frequency, isSearchOnly }) =>
        new AudioDevice(server, id, name, enabled, input, output, format, frequency, isSearchOnly),
    ),
  ];
  const request = { path: urls.audio, data: { s: server.sessionId, output: 'json' } };
  ask(server.service, request, callback, read, { refusalText: GENERAL_ERROR });
}
