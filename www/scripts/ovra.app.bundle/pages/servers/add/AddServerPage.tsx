/** Not built yet. */
export const AddServerPage = () => null;
