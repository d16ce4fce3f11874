import type { Recorder } from './records';

/** For a recorder on which nobody has set up more than its devices. */
export const unfurnished = () =>
  ({
    views: [],
    tours: [],
    maps: [],
    groups: [],
    cases: [],
    bookmarks: [],
    profiles: [],
    securityDevices: [],
    serial: { uart: [], ip: [], profiles: [] },
    analyticRules: [],
    events: [],
  }) satisfies Partial<Recorder>;
