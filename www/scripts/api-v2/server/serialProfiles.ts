import { SerialCaseSensitivity, SerialProfile, SerialProfileMarkers } from '../events';
import { type FontReply, readFont } from '../events/readFont';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';

type ProfileReply = {
  id: ItemId;
  name: string;
  /** Seconds. */
  retention?: number;
  display?: FontReply;
  caseSensitivity?: {
    transmissionMarkers?: boolean;
    keywords?: boolean;
    masks?: boolean;
    replacements?: boolean;
    rules?: boolean;
  };
  markers?: { type?: number; start?: string; end?: string };
};

export function getSerialProfiles(server: Server, callback: Callback<[SerialProfile[]]>): void {
  const read = ({ profiles }: { profiles?: ProfileReply[] }): [SerialProfile[]] => [
    listOf(profiles).map((profile) => readProfile(profile, server)),
  ];
  call(server.service, { path: urls.serialProfiles, data: { s: server.sessionId } }, callback, read);
}

function readProfile(
  { id, name, retention, display = {}, caseSensitivity = {}, markers = {} }: ProfileReply,
  server: Server,
): SerialProfile {
  const { transmissionMarkers, keywords, masks, replacements, rules } = caseSensitivity;
  return new SerialProfile(
    server,
    id,
    name,
    readFont(display),
    new SerialCaseSensitivity(transmissionMarkers, keywords, masks, replacements, rules),
    new SerialProfileMarkers(markers.type, markers.start, markers.end),
    retention,
  );
}
