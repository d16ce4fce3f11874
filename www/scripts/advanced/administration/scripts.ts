/**
 * The administration pages by their names, each with what starts its script. A script starts with the markup of its page and
 * subscribes `configPageLoaded`, whose first message for the page brings its container.
 */
export const scripts = {
  pageSystems: async () => (await import('./pages/pageSystems')).startPageSystems,
};

export type PageName = keyof typeof scripts;
