/** The client library for pages that load it as a script: they find it under the global name `KZWEB2`. */
import './hostCustomisations'; // before the library itself, which may take a while
import * as KZWEB2 from './index';

// A copy, because a host page may replace a member, and a module can't be changed.
Object.assign(window, { KZWEB2: { ...KZWEB2 } });
