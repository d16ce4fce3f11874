import { ArchiveSearchConfig, ArchiveTarget, ArchiveUploadConfig } from '../admin/ArchiveTarget';
import { urls } from '../head/urls';
import { askForNewerList } from '../request/askForNewerList';
import { type Callback, requireCallback } from '../request/call';
import { flagOf, numberOf, type Read, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';

const targetRecord = recordOf({
  id: numberOf,
  enabled: flagOf,
  type: numberOf,
  upload: recordOf({
    address: textOf,
    hasBookmarks: flagOf,
    percentToUse: numberOf,
    username: textOf,
    password: textOf,
    mountPoint: textOf,
    desiredContentAge: numberOf,
    expirationType: numberOf,
    expirationDuration: numberOf,
  }),
  search: recordOf({ enabled: flagOf, address: textOf, username: textOf, password: textOf }),
});

export function getArchiveTargets(server: Server, callback: Callback<[ArchiveTarget[]]>): void {
  requireCallback(callback);
  const read = (reply: Sent): [ArchiveTarget[]] => [
    readList(reply, 'archiveTargets', targetRecord).map((target) => readTarget(target, server)),
  ];
  const request = { path: urls.archiveTargets, data: { s: server.sessionId } };
  askForNewerList(server.service, request, callback, read);
}

const readTarget = (
  { id, enabled, type, upload, search }: Read<typeof targetRecord>,
  server: Server,
): ArchiveTarget =>
  new ArchiveTarget(
    server,
    id,
    enabled,
    type,
    upload &&
      new ArchiveUploadConfig(
        upload.address,
        upload.hasBookmarks,
        upload.percentToUse,
        upload.username,
        upload.password,
        upload.mountPoint,
        upload.desiredContentAge,
        upload.expirationType,
        upload.expirationDuration,
      ),
    search && new ArchiveSearchConfig(search.enabled, search.address, search.username, search.password),
  );
