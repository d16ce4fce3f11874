type OnServer = { serverKey: string };

/** What the live page showed when the application was last used. */
export type ClientView = {
  items: readonly OnServer[];
  audio?: { input?: OnServer; output?: OnServer };
};
