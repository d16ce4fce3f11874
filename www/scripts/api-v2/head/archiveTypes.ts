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

/** How long a recorder keeps what it has copied. */
export const archiveExpirationType = {
  none: 0,
  /** Until some age at least, which no archive has. */
  atLeast: 1,
  /** Until some age at the most. */
  atMost: 2,
} as const;
