/** What panels are chosen for. */
export const PanelSelectionTypes = { search: 'search' } as const;
