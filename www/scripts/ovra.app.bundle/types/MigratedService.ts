/** The list of web services, as the settings hand it over. */
export type MigratedServices = {
  services: readonly MigratedService[];
  /** The latest version of the web service, when it is known. */
  updateVersion?: string;
};

export type MigratedService = {
  slug: string;
  url: string;
  /** The address serves where there is none. */
  name?: string;
  /** Empty while the right one has yet to be found out. */
  protocol: string;
  /** The log-in to the web service itself. */
  auth?: { enabled: boolean; username: string; password: string };
  /** What its recorders start with. */
  serverDefaults?: { useCredentials: boolean; username: string; password: string; enableAllServers: boolean };
};
