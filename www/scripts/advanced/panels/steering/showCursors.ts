/*
 * Keeps one record of where the pointer is and derives the class names of the overlay and its
 * areas from it. Pointer, key and blur events replace the record through point, which then has
 * refresh set what is known at once, while showRoom adds what has to be asked for. Changes of the
 * content run the same refresh with the record as it is.
 */
import { ptzDirections, ptzTypes } from '../../../api-v2/head/mediaTypes';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import { directionOf } from './areas';
import { forgetRoom } from './canMove';
import { isForPanels } from './isForPanels';
import { hasRoom } from './moving';
import type { PanelContent } from './PanelContent';
import { isSelecting } from './steerWithPointer';

/** The pointer over a panel: in which area, unless something lies above them, and whether a press would select there. */
type Pointer = { readonly area?: Element; readonly selects: boolean };

/** Marks the overlay of a panel with what a press would do there, which chooses the cursor, also on the pins of a map. */
export function showCursors(
  content: PanelContent,
  panel: HTMLElement,
  overlay: HTMLElement,
  signal?: AbortSignal,
): void {
  let pointer: Pointer | undefined;
  let leaving = new AbortController();
  const mark = (name: string, isMarked: boolean) => overlay.classList.toggle(name, isMarked);

  const refresh = () => {
    const { camera, map, isSteerable, isSelectable } = content;
    const isStandard = camera ? camera.ptzType === ptzTypes.standard : map !== undefined && !map.zoom;
    const selects = pointer?.selects === true && isSelectable;
    mark('disabled', !isSteerable);
    mark('standard', isStandard && state.modes.main === mode.live);
    mark('digitalSelect', selects);
    if (!selects) mark('disabledDigitalSelect', false);
    if (pointer && (selects || pointer.area)) void showRoom(pointer, selects);
  };

  const showRoom = async (asked: Pointer, selects: boolean) => {
    // Over the upper left area this asks about upLeft, but about zooming in as soon as a press
    // would select.
    const direction = selects || !asked.area ? ptzDirections.none : directionOf(asked.area);
    // In the middle, the cursor tells whether there is anything left to zoom.
    const isPossible = await hasRoom(
      content,
      direction === ptzDirections.none ? ptzDirections.zoomIn : direction,
    );
    // Each call of point replaces the record, so a late answer for an earlier one is dropped here.
    // Otherwise it could mark an area that point has already cleared.
    if (pointer !== asked) return;
    if (selects) mark('disabledDigitalSelect', !isPossible);
    else asked.area?.classList.toggle('disabled', !isPossible);
  };

  const point = (next?: Pointer) => {
    pointer?.area?.classList.remove('disabled');
    pointer = next;
    forgetRoom();
    refresh();
  };
  const onKey = (event: KeyboardEvent) => {
    const selects = isSelecting(event) && isForPanels(event);
    // A key that is held down repeats its event; without this comparison each repeat would ask
    // about the room again.
    if (pointer && pointer.selects !== selects) point({ ...pointer, selects });
  };
  const onEnter = () => {
    // An aborted controller can't be used again: listeners added with its signal would never be
    // attached.
    leaving = new AbortController();
    const { signal } = leaving;
    document.addEventListener('keydown', onKey, { signal });
    document.addEventListener('keyup', onKey, { signal });
    // A window without the focus doesn't hear the key go up, so selecting ends here.
    addEventListener('blur', () => pointer && point({ ...pointer, selects: false }), { signal });
  };
  const onLeave = () => {
    leaving.abort();
    point();
  };
  const onOver = (event: PointerEvent) => {
    const { target } = event;
    // Over something outside the overlay there is no area, and unless a press would select, no
    // question is asked.
    const area = target instanceof Element && overlay.contains(target) ? target : undefined;
    point({ area, selects: isSelecting(event) });
  };
  panel.addEventListener('pointerenter', onEnter, { signal });
  panel.addEventListener('pointerleave', onLeave, { signal });
  panel.addEventListener('pointerover', onOver, { signal });
  // The signal covers the listeners on the panel itself; those on the document and the window hang
  // on leaving.
  signal?.addEventListener('abort', () => leaving.abort(), { once: true });
  content.onChange = refresh;
  refresh();
}
