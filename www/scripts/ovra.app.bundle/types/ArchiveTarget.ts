import * as KZWEB2 from '../../api-v2';
import { documentIn, flagIn, idIn, memberOf, type StoredDocument, textIn } from './StoredDocument';
import { getServerKey } from './StoreUtils';

/** Where a recorder keeps old video. The values are those of the web service. */
export const ArchiveTargetType = KZWEB2.archiveTargetType;

/** How a target is searched without its recorder. */
export type ArchiveTargetSearchConfig = {
  enabled: boolean;
  /** That of the cloud's search service. */
  address: string;
  username: string;
  /** A secret: never log a target. */
  password: string;
};

export type ArchiveTargetConfig = { search: ArchiveTargetSearchConfig };

export type ArchiveTarget = {
  id: number;
  serverKey: string;
  /** `none` also for a kind that the application doesn't know. */
  type: (typeof ArchiveTargetType)[keyof typeof ArchiveTargetType];
  enabled: boolean;
  config: ArchiveTargetConfig;
};

/** What the application keeps of a target: not how the recorder uploads to it. */
export function fromTarget({ server, id, enabled, type, search }: KZWEB2.ArchiveTarget): ArchiveTarget {
  return {
    id,
    serverKey: getServerKey(server),
    type: memberOf(ArchiveTargetType, type) ?? ArchiveTargetType.none,
    enabled,
    config: { search: { ...search } },
  };
}

/** Nothing for a damaged entry. One without settings can't be searched without its recorder. */
export function fromStorage(document: StoredDocument): ArchiveTarget | undefined {
  const id = Number(idIn(document, 'id'));
  const serverKey = textIn(document, 'serverKey');
  if (!serverKey || Number.isNaN(id)) return undefined;
  const search = documentIn(documentIn(document, 'config'), 'search');
  return {
    id,
    serverKey,
    type: memberOf(ArchiveTargetType, document.type) ?? ArchiveTargetType.none,
    enabled: flagIn(document, 'enabled'),
    config: {
      search: {
        enabled: flagIn(search, 'enabled'),
        address: textIn(search, 'address'),
        username: textIn(search, 'username'),
        password: textIn(search, 'password'),
      },
    },
  };
}

/** Whether a target keeps copies that can be searched like cameras. */
export const isInCloud = ({ type }: Pick<ArchiveTarget, 'type'>): boolean =>
  type === ArchiveTargetType.cloud || type === ArchiveTargetType.cloud_drive_2;

export const isWebAddress = (text: string): boolean => /^https?:\/\/[^/]/i.test(text);

/** Whether a target can be searched without its recorder. Any other counts as none, and its log-in goes nowhere. */
export const isSearchable = ({ config: { search } }: Pick<ArchiveTarget, 'config'>): boolean =>
  search.enabled && isWebAddress(search.address);
