/** Not built yet. */
export const NavigationDrawer = () => null;
