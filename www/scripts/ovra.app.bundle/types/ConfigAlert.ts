import type * as KZWEB2 from '../../api-v2';

/** What went wrong while a web service, and the recorders behind it, were brought up. */
export type ConfigAlert = {
  service: KZWEB2.Service;
  /** The latest error of each recorder, and of the web service itself. */
  errors: readonly ConfigAlertError[];
};

export type ConfigAlertError = {
  /** None when the error is one of the web service itself. */
  server?: KZWEB2.Server;
  /** Translated, for display. */
  description: string;
};

/** What an error is about, where it is over as soon as that succeeds: reaching a web service, or a log-in. */
export type AlertTopic = 'reach' | 'login';
