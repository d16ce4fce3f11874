/** Where a recorder copies its video to. */
export const archiveTargetType = {
  none: 0,
  smb: 1,
  nfs: 2,
  iscsi: 3,
  /** A cloud drive of the older kind. */
  cloud: 4,
  aws_s3: 5,
  cloud_drive_2: 6,
} as const;
