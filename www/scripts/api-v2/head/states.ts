/** The state of a recorder as a whole. */
export const serverStatus = { normal: 0, alarm: 1, motion: 2 } as const;

export const triggerState = { off: 0, on: 1, unknown: -1 } as const;

export const serverPassthroughErrors = { none: 0, loginError: 1, connectError: 2 } as const;
