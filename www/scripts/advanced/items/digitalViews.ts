import type { RectangleCallback } from '../../api-v2/camera/digitalPtz';
import { digitalPtzTypes } from '../../api-v2/head/mediaTypes';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import type { View } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { mode } from '../core/types';
import { state } from '../state/state';

/** A digital-PTZ view that a panel is to show. */
export type ViewWish = {
  readonly panel: PanelIndex;
  /** The camera, or another view of it that the new one replaces. */
  readonly camera: Camera;
  /** One of the camera's `digitalPtzTypes`. */
  readonly kind: string;
  /** What it shows at first, in pixels of the camera. */
  readonly rectangle?: DigitalPtzRectangle;
  /** The place of a stored view whose settings it starts with. */
  readonly origin?: { readonly view: View; readonly slotIndex: number };
};

/** The views that the web service keeps for this page, each under the session in which it was made. */
const kept = new Map<Camera, { server: Server; origin?: ViewWish['origin'] }>();
const rectangles = new WeakMap<Camera, DigitalPtzRectangle>();
/** The last change of what a view shows. Whoever asks for that waits for it, since requests can overtake each other. */
const changes = new WeakMap<Camera, Promise<void>>();
/** What each panel waits for. */
const waiting = new Map<PanelIndex, AbortController>();

/**
 * Has a digital-PTZ view made, and attaches it to its panel, unless another one was asked for there, or the panel, the mode or
 * the search has changed meanwhile.
 * @returns the view that the panel shows now; nothing when it couldn't be made, or isn't wanted any more
 */
export function showDigitalView({
  panel,
  camera,
  kind,
  rectangle,
  origin,
}: ViewWish): Promise<Camera | undefined> {
  const { sourceCamera } = camera;
  const { signal, end } = waitFor(panel);
  const search = state.modes.main === mode.search ? state.search : undefined;
  return new Promise((resolve) => {
    signal.addEventListener('abort', () => resolve(undefined));
    if (!sourceCamera.digitalPtzTypes.includes(kind)) {
      end();
      return;
    }
    sourceCamera.createDigitalPtzCamera(
      ({ success }, view, first) => {
        if (success && view) keepView(view, origin);
        if (!success || !view || signal.aborted) {
          if (view) deleteView(view);
          end();
          return;
        }
        if (first) noteRectangle(view, first);
        if (rectangle) moveTo(view, rectangle);
        resolve(view);
        end(); // the panel changes now because of us
        publish('attachItemPanel', panel, view, true, search);
      },
      kind,
      search?.searchId,
      origin?.view,
      origin?.slotIndex,
    );
  });
}

/** Begins to wait for a panel's next view. The signal is aborted when that isn't wanted any more, or there is no more to wait for. */
function waitFor(panel: PanelIndex): { signal: AbortSignal; end: () => void } {
  waiting.get(panel)?.abort();
  const waits = new AbortController();
  waiting.set(panel, waits);
  const { signal } = waits;
  const end = () => {
    if (waiting.get(panel) === waits) waiting.delete(panel);
    waits.abort();
  };
  const { main, search } = state.modes;
  const onPanel = (changed: PanelIndex) => changed === panel && end();
  subscribe('panelAttachedItem', onPanel, signal);
  subscribe('panelDetachedItem', onPanel, signal);
  subscribe('modeChange', (changed) => changed !== main && end(), signal);
  if (main === mode.search) {
    subscribe('searchModeChange', (changed) => changed !== search && end(), signal);
    subscribe('searchCreated', end, signal);
    subscribe('searchDestroyed', end, signal);
  }
  return { signal, end };
}

function moveTo(view: Camera, rectangle: DigitalPtzRectangle): void {
  try {
    void showPart(view, rectangle);
  } catch {
    // The resource key is missing. The view shows its whole camera then.
  }
}

/** Has a view show another part of its camera. Resolves when the web service has answered. */
export function showPart(view: Camera, { x, y, width, height }: DigitalPtzRectangle): Promise<void> {
  let tellAnswered = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    tellAnswered = resolve;
  });
  const onAnswer: RectangleCallback = (_status, _view, shown) => {
    if (shown) noteRectangle(view, shown);
    tellAnswered();
  };
  view.setDigitalPtzRectangle(onAnswer, x, y, width, height);
  changes.set(view, isAnswered);
  return isAnswered;
}

/** Takes care of a view, whoever has made it, until `releaseViews` finds that nobody holds it. */
export function keepView(view: Camera, origin?: ViewWish['origin']): void {
  if (!kept.has(view)) kept.set(view, { server: view.server.withSession(view.server.sessionId), origin });
}

/** Gives the views the names that their cameras have now. */
export function renameViews(): void {
  for (const view of kept.keys()) view.name = view.sourceCamera.name;
}

/** Has the web service drop every view that nobody holds any more, each of them once. */
export function releaseViews(isHeld: (view: Camera) => boolean): void {
  for (const view of [...kept.keys()]) if (!isHeld(view)) deleteView(view);
}

function deleteView(view: Camera): void {
  const server = kept.get(view)?.server;
  if (!server) return;
  kept.delete(view);
  // By now, its system may have another session.
  const made = Object.assign(view.cloneCamera(), { server });
  try {
    made.deleteDigitalPtzCamera();
  } catch {
    // The resource key is missing, and so the web service would refuse it.
  }
}

/** Whether a view was made in a session that its system has lost, and so is gone. Those of a search end with it. */
export function isLost(view: Camera): boolean {
  const made = kept.get(view)?.server;
  return (
    made !== undefined && view.server === view.sourceCamera.server && made.sessionId !== view.server.sessionId
  );
}

/** Makes a lost view anew as it was. Where that fails, the panel shows the whole camera. */
export async function renewView(panel: PanelIndex, view: Camera): Promise<void> {
  const { sourceCamera: camera, digitalPtzType } = view;
  const kind = digitalPtzType ?? '';
  const rectangle = kind === digitalPtzTypes.dewarp ? undefined : rectangleOf(view);
  const renewed = await showDigitalView({ panel, camera, kind, rectangle, origin: kept.get(view)?.origin });
  const isStillThere = state.currentPanelItems.items[Number(panel)] === view;
  if (!renewed && isStillThere && !waiting.has(panel)) publish('attachItemPanel', panel, camera);
}

/** What a digital-PTZ view shows, as far as the web service has told; in pixels of its camera. */
export const rectangleOf = (view: Camera): DigitalPtzRectangle | undefined => rectangles.get(view);

export const noteRectangle = (view: Camera, rectangle: DigitalPtzRectangle): void =>
  void rectangles.set(view, rectangle);

/** Learns what a view shows by now. Only the web service knows how far each step has moved it. */
export async function readRectangle(view: Camera): Promise<DigitalPtzRectangle | undefined> {
  await changes.get(view);
  return new Promise((resolve) => {
    view.getDigitalPtzRectangle((_status, _view, rectangle) => {
      if (rectangle) noteRectangle(view, rectangle);
      resolve(rectangle);
    });
  });
}
