import { digitalPtzTypes, ptzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { isAllowed } from '../../items/isAllowed';
import type { MenuEntry } from '../../kit/menu/entries';
import { cameraMoves } from '../../systems/cameraMoves';
import type { MenuFacts } from './MenuFacts';

/** The stored positions of a camera. A search can only move what is cut out of a recording. */
export function presetsEntries({ presets, ...facts }: MenuFacts, camera: Camera): MenuEntry[] {
  const isView = camera.ptzType === ptzTypes.digital;
  const isMovable = camera.ptz && isAllowed(camera.server, 'ptz') && (isView || facts.mode !== mode.search);
  if (!isMovable || presets.length === 0) return [];
  const entries = presets.map(({ id, name }) => ({
    text: `${id} ${name}`,
    onChoose: () => cameraMoves.goToPreset(camera, id),
  }));
  return [{ text: textOf(camera, isView), entries }];
}

function textOf({ digitalPtzTypes: kinds }: Camera, isView: boolean): string {
  if (!isView) return _('PTZ Presets');
  return kinds.includes(digitalPtzTypes.normal) ? _('Digital PTZ Presets') : _('Fisheye Presets');
}
