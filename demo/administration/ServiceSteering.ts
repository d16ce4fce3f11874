export type Protocol = 'http' | 'https';

/** Where the web service says that it can be reached, each address as a text such as "https://10.0.0.4:8443". */
export type DemoAddresses = {
  internal?: readonly string[];
  detected?: readonly string[];
  external?: string;
  relay?: string;
  /** The hardware addresses of the recorders whose video the relay slows down. */
  throttled?: readonly string[];
};

/** How the maintenance of a web service differs from one where all goes well. */
export type Maintenance = {
  /** Milliseconds for which a restart keeps it away; 2000 unless told otherwise. */
  restartTime?: number;
  /** It doesn't come back from a restart until this is over. */
  staysAway?: boolean;
  /** Milliseconds for which it downloads a new version of itself; 4000 unless told otherwise. */
  downloadTime?: number;
  /** Such a download breaks off in the middle. */
  failsDownloads?: boolean;
  /** It is refused every certificate that it asks for. */
  failsCertificates?: boolean;
};

/** The web service itself: where it can be reached, and how its maintenance goes. */
export type ServiceSteering = {
  setVersion(version: string, availableVersion?: string): void;
  /** Wants a log-in to the web service itself from now on, or no longer, as after a change of its settings. */
  setServiceLogin(type: 'none' | 'qdm'): void;
  /** Reports these addresses instead of the one at which it is asked. */
  setAddresses(addresses: DemoAddresses): void;
  /** Answers at one more address from now on, and gives it: at any free port, unless one is named. */
  openAddress(protocol?: Protocol, port?: number): Promise<string>;
  /** Answers no longer at an address, be it the first one. */
  closeAddress(url: string): Promise<void>;
  /** Closes every open connection, as a network that goes away does. */
  cutConnections(): void;
  /** Closes every open connection and each new one, until the network is back. */
  setOffline(isOffline: boolean): void;
  /** Changes how restarts, updates and requests for certificates go, in what is named. */
  setMaintenance(maintenance: Maintenance): void;
};
