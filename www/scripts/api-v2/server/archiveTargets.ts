import { ArchiveSearchConfig, ArchiveTarget, ArchiveUploadConfig } from '../admin/ArchiveTarget';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf, requireCallback, textOf } from '../request/call';
import type { Server } from '../Server';

/** What the recorder leaves out may be null as well. */
type Sent<Config> = { [Field in keyof Config]?: Config[Field] | null };

type TargetReply = {
  id?: ItemId;
  enabled?: boolean;
  type?: number;
  upload?: Sent<ArchiveUploadConfig> | null;
  search?: Sent<ArchiveSearchConfig> | null;
};

type TargetsReply = { archiveTargets?: TargetReply[] };

export function getArchiveTargets(server: Server, callback: Callback<[ArchiveTarget[]]>): void {
  requireCallback(callback);
  const readTarget = ({ id, enabled, type, upload, search }: TargetReply) =>
    new ArchiveTarget(
      server,
      Number(id) || 0,
      enabled === true,
      type || undefined,
      readUpload(upload ?? {}),
      readSearch(search ?? {}),
    );
  const read = ({ archiveTargets }: TargetsReply): [ArchiveTarget[]] => [
    listOf(archiveTargets).map(readTarget),
  ];
  const request = { path: urls.archiveTargets, data: { s: server.sessionId } };
  call(server.service, request, callback, read, { required: ['archiveTargets'] });
}

const readUpload = (sent: Sent<ArchiveUploadConfig>): ArchiveUploadConfig =>
  new ArchiveUploadConfig(
    textOf(sent.address),
    sent.hasBookmarks === true,
    sent.percentToUse ?? undefined,
    sent.username ?? undefined,
    sent.password ?? undefined,
    sent.mountPoint ?? undefined,
    sent.desiredContentAge ?? undefined,
    sent.expirationType ?? undefined,
    sent.expirationDuration ?? undefined,
  );

const readSearch = ({
  enabled,
  address,
  username,
  password,
}: Sent<ArchiveSearchConfig>): ArchiveSearchConfig =>
  new ArchiveSearchConfig(enabled === true, textOf(address), textOf(username), textOf(password));
