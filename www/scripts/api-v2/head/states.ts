/** The state of a recorder as a whole. */
export const serverStatus = { normal: 0, alarm: 1, motion: 2 } as const;

export const triggerState = { off: 0, on: 1, unknown: -1 } as const;

export const serverPassthroughErrors = { none: 0, loginError: 1, connectError: 2 } as const;

/** How far the frames of a search are retrieved. After an error, those that were can still be played. */
export const SearchStatusType = { unknown: 0, complete: 1, errorSpace: 2, errorUnknown: 3 } as const;

export const videoExportStatusTypes = {
  notStarted: 0,
  pending: 1,
  exporting: 2,
  completed: 3,
  failure: 4,
} as const;
