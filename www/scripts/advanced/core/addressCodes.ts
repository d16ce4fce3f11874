/**
 * What stands for a mode, a section and so on in the addresses that people keep. None of these values ever changes, and
 * neither does the order of the `layouts`.
 */
export const modeMap = { live: 1, search: 2, configuration: 3 } as const;
export const sidebarMap = { cameras: 1, views: 2, maps: 3, groups: 4 } as const;
export const searchModeMap = { timeline: 1, thumbnail: 2 } as const;
/** What a panel can show. */
export const panelItem = { none: 0, camera: 1, map: 2, thumbnail: 3 } as const;
