/*
 * Lists the presets of a camera as a submenu, or gives nothing where the camera cannot be moved
 * now or has no presets. A choice moves the camera first, then reports the action for the panel,
 * and calls showRest last.
 */
import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { isView } from '../../items/isView';
import type { MenuEntry } from '../../kit/menu/entries';
import { may } from '../../state/rights';
import { cameraMoves } from '../../systems/cameraMoves';
import { showRest } from '../steering/showRest';
import type { MenuFacts } from './MenuFacts';

/** The stored positions of a camera. A search can only move what is cut out of a recording. */
export function presetsEntries({ presets, ...facts }: MenuFacts, camera: Camera): MenuEntry[] {
  // The right to steer is needed in either case. In a search, a plain camera is refused although
  // it has ptz, while a view passes in every mode.
  const isMovable = camera.ptz && may('steer', camera) && (isView(camera) || facts.mode !== mode.search);
  if (!isMovable || presets.length === 0) return [];
  const entries = presets.map(({ id, name }) => ({
    text: `${id} ${name}`,
    onChoose: () => {
      cameraMoves.goToPreset(camera, id);
      publish('panelPtzActionPerformed', facts.panel);
      showRest(facts.panel, camera);
    },
  }));
  return [{ text: textOf(camera), entries }];
}

function textOf(camera: Camera): string {
  if (!isView(camera)) return _('PTZ Presets');
  return camera.digitalPtzTypes.includes(digitalPtzTypes.normal)
    ? _('Digital PTZ Presets')
    : _('Fisheye Presets');
}
