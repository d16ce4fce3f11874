/** Where a recorder keeps old video. The numbers are those of the web service. */
export const ArchiveTargetType = {
  /** Also a kind that the application doesn't know. */
  none: 0,
  smb: 1,
  nfs: 2,
  iscsi: 3,
  cloud: 4,
  aws_s3: 5,
  cloud_drive_2: 6,
} as const;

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
  type: (typeof ArchiveTargetType)[keyof typeof ArchiveTargetType];
  enabled: boolean;
  config: ArchiveTargetConfig;
};

/** Whether a target keeps copies that can be searched like cameras. */
export const isInCloud = ({ type }: Pick<ArchiveTarget, 'type'>): boolean =>
  type === ArchiveTargetType.cloud || type === ArchiveTargetType.cloud_drive_2;
