/** What stands between clients and an address of the web service. */
export type Road = {
  /** How many kilobytes a second it carries, for all connections together and in both directions. */
  speed?: number;
  /** Every connection is taken, and nothing is ever said there, not even to the greeting of TLS. */
  isSilent?: boolean;
  /** Sends whoever comes by plain HTTP to HTTPS, by this status. Both are spoken at the same port, as it seems to clients elsewhere. */
  leadsToHttps?: 301 | 302;
  /**
   * A proxy wants a cookie of its own, which it gives to whoever presses "Log in" on its page. Until then it `answers` whatever
   * is asked with that page, or `redirects` to it, at the web service's own address.
   */
  proxy?: 'answers' | 'redirects';
};

export type RoadSteering = {
  /**
   * From now on, clients reach an address over this road: the first one, unless another is named. What is open there is cut.
   * Pages of other origins can't read what is answered on the way, unless the web service has `anyOrigin`.
   */
  setRoad(road: Road, url?: string): void;
};
