/*
 * Makes the entry that shows a cut-out of a picture, for a camera or for a map. Choosing changes
 * nothing here but publishes messages for the panel, and the ticks tell how things stood when the
 * menu was built.
 */
import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { _ } from '../../core/texts';
import { isView } from '../../items/isView';
import type { MenuEntry } from '../../kit/menu/entries';
import type { MenuFacts } from './MenuFacts';

/** Shows a part of a camera's picture, or a view out of that of a fisheye lens. */
export function digitalPtzEntry(panel: PanelIndex, camera: Camera): MenuEntry {
  const { digitalPtzTypes: kinds, digitalPtzType } = camera;
  const isOn = isView(camera);
  // Gives back the handler instead of running it. A view that exists is destroyed before another
  // is created, so one kind replaces the other; without a kind, only the destroying remains.
  const show = (kind?: string) => () => {
    if (isOn) publish('destroyPanelDigitalPtz', panel);
    if (kind !== undefined) publish('createPanelDigitalPtz', panel, kind);
  };
  if (kinds.length === 0) return { text: _('Digital PTZ'), disabled: true };
  const { normal, dewarp, panorama, dualView } = digitalPtzTypes;
  // The normal kind goes first: a camera that has it gets a plain switch, even if its list names
  // fisheye kinds too.
  if (kinds.includes(normal)) {
    return { text: _('Digital PTZ'), checked: isOn, onChoose: show(isOn ? undefined : normal) };
  }
  const views = [
    { kind: dewarp, text: _('Dewarp') },
    { kind: panorama, text: _('Panorama') },
    { kind: dualView, text: _('Dual View') },
  ];
  const isOther = !views.some(({ kind }) => kind === digitalPtzType);
  return {
    text: _('Fisheye View'),
    entries: [
      { text: _('None'), checked: isOther, onChoose: show() },
      ...views
        .filter(({ kind }) => kinds.includes(kind))
        .map(({ kind, text }) => ({ text, checked: kind === digitalPtzType, onChoose: show(kind) })),
    ],
  };
}

/** Shows a part of a map. */
export const mapZoomEntry = ({ panel, isMapZoomed }: MenuFacts, map: RecorderMap): MenuEntry => ({
  text: _('Digital PTZ'),
  checked: isMapZoomed,
  onChoose: () => publish(isMapZoomed ? 'destroyMapDigitalPtz' : 'createMapDigitalPtz', panel, map),
});
