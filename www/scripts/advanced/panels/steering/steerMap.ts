import type { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { publish } from '../../core/bus';
import { fitInto, type Rectangle, type Size } from '../letterbox';
import { cutOut, selectPart } from './cutOut';
import { fitMapPart, stepMap } from './mapSteps';
import type { PanelContent, ShownMap } from './PanelContent';

/** Whether there is more of the picture than the panel shows. */
export const showsPart = ({ zoom }: ShownMap): boolean =>
  zoom !== undefined && zoom.part.width < zoom.whole.width;

export const canMoveMap = (shown: ShownMap, direction: string): boolean =>
  findNext(shown, direction) !== undefined;

export function moveMap({ panel, map: shown }: PanelContent, direction: string): void {
  const next = shown && findNext(shown, direction);
  if (next) publish('updateMapDigitalPtz', panel, shown.map, next);
}

/** Begins or ends digital PTZ. */
export function toggleMapZoom({ panel, map: shown }: PanelContent): void {
  if (shown) publish(shown.zoom ? 'destroyMapDigitalPtz' : 'createMapDigitalPtz', panel, shown.map);
}

/** Shows what has been selected, and begins digital PTZ for it. Before the map's picture is there, it does only that. */
export function zoomMap(content: PanelContent, selection: Rectangle, size: Size): void {
  if (!selectPart(selection, { x: 0, y: 0, ...size })) return;
  const wasOn = content.map?.zoom !== undefined;
  if (!wasOn) toggleMapZoom(content);
  const { panel, map: shown } = content;
  if (!shown?.zoom) return;
  const { part, whole } = shown.zoom;
  const selected = selectPart(selection, fitInto(part, size));
  if (selected) publish('updateMapDigitalPtz', panel, shown.map, fitMapPart(cutOut(selected, part), whole));
  else if (!wasOn) toggleMapZoom(content);
}

const findNext = ({ zoom }: ShownMap, direction: string): DigitalPtzRectangle | undefined =>
  zoom && stepMap(zoom.part, zoom.whole, direction);
