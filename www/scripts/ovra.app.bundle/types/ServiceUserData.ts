/** What the user has decided about one web service. */
export type ServiceUserData = {
  /** The key of the web service. */
  slug: string;
  /** The entered address, with a scheme and a closing "/". */
  url: string;
  name: string;
  enabled: boolean;
  /** For web services that want a log-in of their own; empty for the others. */
  authUsername: string;
  authPassword: string;
  /** Whether the recorders may log in with the two texts below, which are empty otherwise. */
  useDefaultCredentials: boolean;
  defaultUsername: string;
  defaultPassword: string;
  /** Whether a recorder is enabled as soon as it is first listed. */
  enableAllServers: boolean;
  /** The address was entered without a scheme, and which one answers has yet to be found out. */
  unknownProtocol: boolean;
  /** The address exactly as the user typed it. */
  enteredUrl: string;
};
