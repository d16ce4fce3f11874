/** Where a panel can be dropped that is being dragged. */
export const DragDropToolbar = () => null;
