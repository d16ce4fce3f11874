type LiveContextMenuProps = { isScrollView: boolean; onDismiss: () => void };

/** What can be done with the panel that was held. */
export const LiveContextMenu = (_: LiveContextMenuProps) => null;
