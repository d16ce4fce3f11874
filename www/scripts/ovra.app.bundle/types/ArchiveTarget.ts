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

export type ArchiveTarget = {
  type: (typeof ArchiveTargetType)[keyof typeof ArchiveTargetType];
  /** Whether the target can be searched without its recorder. */
  config: { search: { enabled: boolean } };
};
