type Config = {
  jsonpRequestTimeout: number;
  requestTimeout: number;
  openingTimeout: number;
  triggerPollingRate: number;
  defaultStreamId: string | undefined;
};

/** The settings of the library. They are read at every request, so a host page may change them. */
export const config: Config = {
  /** Milliseconds until a script-wrapped request counts as lost. */
  jsonpRequestTimeout: 10_000,
  /** Milliseconds until any other request counts as lost, unless it names its own time. */
  requestTimeout: 30_000,
  /**
   * The same for a request that opens a log-in, a search or the like. A busy recorder may need 40 s for a large one, and would get
   * another one to do with each attempt.
   */
  openingTimeout: 50_000,
  /** Milliseconds between two state checks of a soft trigger that is on; the web service turns it off after 5 s. */
  triggerPollingRate: 2_000,
  /** Stream id of every frame request that names none: made when first needed, then kept. */
  defaultStreamId: undefined,
};
