import { ArchiveSearchConfig, ArchiveTarget } from '../admin/ArchiveTarget';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf, textOf } from '../request/call';
import type { Server } from '../Server';

type SearchReply = { enabled?: boolean; address?: string; username?: string; password?: string };

type TargetsReply = {
  archiveTargets?: { id?: ItemId; enabled?: boolean; type?: number; search?: SearchReply | null }[];
};

export function getArchiveTargets(server: Server, callback: Callback<[ArchiveTarget[]]>): void {
  const read = ({ archiveTargets }: TargetsReply): [ArchiveTarget[]] => [
    listOf(archiveTargets).map(
      ({ id, enabled, type, search }) =>
        new ArchiveTarget(server, Number(id) || 0, enabled === true, type || undefined, readSearch(search)),
    ),
  ];
  const request = { path: urls.archiveTargets, data: { s: server.sessionId } };
  call(server.service, request, callback, read, { required: ['archiveTargets'] });
}

function readSearch(search: SearchReply | null | undefined): ArchiveSearchConfig {
  const { enabled, address, username, password } = search ?? {};
  return new ArchiveSearchConfig(enabled === true, textOf(address), textOf(username), textOf(password));
}
