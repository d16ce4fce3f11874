import type * as KZWEB2 from '../../api-v2';
import { Logger } from './log';
import type { PanelIndex } from './messages';
import type { PanelItem } from './records';
import type { Mode } from './types';

const logger = Logger.getLogger('Outside components');

/** Of the panel that has just been zoomed, or was until now. */
type Zoom = { zoomedPanelId: number; zoomed: boolean };

type ShownLayout = {
  layout: KZWEB2.Layout;
  items: readonly (PanelItem | -1)[];
  view?: KZWEB2.View | undefined;
};

/** The components that a host page may bring along. They are told what the client does, and nobody waits for them. */
export type OutsideComponents = {
  Actions: {
    ApplicationActions: {
      modeChanged(mode: Mode): void;
      /** The name is empty where the user may not see the page. */
      configPageLoaded(name: string): void;
    };
    CameraActions: {
      camerasLoaded(loaded: { server: KZWEB2.Server; cameras: readonly KZWEB2.Camera[] }): void;
      subscribeToUpdates(server: KZWEB2.Server): void;
    };
    PanelActions: {
      itemAttached(attached: { panelId: PanelIndex; item: PanelItem }): void;
      itemDetached(panelId: PanelIndex): void;
      layoutChanged(layout: KZWEB2.Layout): void;
      panelZoomed(zoom: Zoom & { layout: Zoom & ShownLayout }): void;
      digitalPtzCreated(panelId: PanelIndex): void;
    };
    ServerActions: {
      serverLoaded(server: KZWEB2.Server): void;
      serverLoggedOut(server: KZWEB2.Server): void;
    };
    SoftTriggerActions: {
      softTriggersLoaded(triggers: readonly KZWEB2.Trigger[]): void;
      /** `state` is one of `KZWEB2.triggerState`. */
      toggleTrigger(switched: { trigger: KZWEB2.Trigger; state: number }): void;
    };
  };
  Component: {
    initializePanelOverlay(overlay: HTMLElement, panelId: PanelIndex): void;
    initializeClientSettings(place: HTMLElement): void;
  };
};

declare global {
  /** What the host page has brought, which may be a part of it. */
  var KZRC: object | undefined;
}

const idle = () => {};

const idleComponents: OutsideComponents = {
  Actions: {
    ApplicationActions: { modeChanged: idle, configPageLoaded: idle },
    CameraActions: { camerasLoaded: idle, subscribeToUpdates: idle },
    PanelActions: {
      itemAttached: idle,
      itemDetached: idle,
      layoutChanged: idle,
      panelZoomed: idle,
      digitalPtzCreated: idle,
    },
    ServerActions: { serverLoaded: idle, serverLoggedOut: idle },
    SoftTriggerActions: { softTriggersLoaded: idle, toggleTrigger: idle },
  },
  Component: { initializePanelOverlay: idle, initializeClientSettings: idle },
};

/**
 * Tells the outside components something: `tellOutside(({ Actions }) => Actions.ServerActions.serverLoaded(server))`.
 * What the host page lacks does nothing, and what fails there is logged and disturbs nobody here.
 */
export function tellOutside(tell: (components: OutsideComponents) => void): void {
  try {
    globalThis.KZRC = complete(globalThis.KZRC, idleComponents);
    tell(globalThis.KZRC as OutsideComponents);
  } catch (error) {
    logger.error('An outside component has failed:', error instanceof Error ? error.name : typeof error);
  }
}

/** Puts in place what is missing, and leaves alone what is there: it may be an object with a life of its own. */
function complete(brought: unknown, idleMembers: object): object {
  const members = (isRecord(brought) ? brought : {}) as Record<string, unknown>;
  for (const [name, member] of Object.entries(idleMembers)) {
    if (typeof member !== 'function') members[name] = complete(members[name], member);
    else if (typeof members[name] !== 'function') members[name] = member;
  }
  return members;
}

const isRecord = (value: unknown): boolean =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';
