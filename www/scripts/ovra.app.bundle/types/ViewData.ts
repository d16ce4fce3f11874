import type * as KZWEB2 from '../../api-v2';
import type { AudioDevice } from './AudioDevice';
import type { ClientView } from './ClientView';
import type { LiveCamera } from './LiveCamera';

/** All it takes to put a view on a panel group. What no recorder has listed so far is left out. */
type CommonViewData = {
  /** The panel group. */
  id: string;
  layout: KZWEB2.Layout;
  cameras: readonly LiveCamera[];
  audio?: AudioDevice;
  quality?: number;
  /** Set where the view has been cut down to what the device can show. */
  isReduced?: boolean;
};

export type ViewData = CommonViewData & {
  view: KZWEB2.View;
  service?: KZWEB2.Service;
  /** The view's folders and name, by which it is remembered. */
  historyName?: string;
  /** The recorders that have it, since others may have another view of that name. */
  ownerKeys?: readonly string[];
  /** Whether it is a step of a tour, which leaves the user's own arrangement as it is. */
  isStep?: boolean;
};

export type ClientViewData = CommonViewData & { view: ClientView };
