import { formatString } from '@brinmoor/localization/formatString';
import { compact } from 'es-toolkit';
import { Camera } from '../../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import type { PanelItem } from '../../core/records';
import { _ } from '../../core/texts';
import { type Mode, mode } from '../../core/types';
import { hasVideo } from '../../items/hasVideo';
import { isListed } from '../../items/isListed';
import { keyOf } from '../../items/keyOf';
import { findTellingSystem } from '../../items/namesakes';
import { hasSupportedCameraFormats } from '../../state/hasSupportedCameraFormats';
import { describeCamera, type PictureTime } from './cameraText';
import { cameraWords, errorWords, NOTHING, type Notice, noticeWords, type Words } from './words';

/** The on-screen text of a camera, as its system has told it. */
export type Settings = {
  readonly isOf: string;
  readonly osd: CameraOsdInfo;
  readonly name?: string;
  readonly hasNoFont?: boolean;
};

/** All that decides what a panel says. */
type PanelFacts = {
  readonly mode: Mode;
  readonly item: PanelItem | undefined;
  readonly notice: Notice | 'blank' | undefined;
  readonly settings: Settings | undefined;
  readonly moment: PictureTime;
};

/**
 * That a camera is gone, or a live one has lost its video, counts most, then what somebody has the panel say, and else the
 * camera's own text stands there, with its clock.
 */
export function chooseWords({ item, notice, settings, ...facts }: PanelFacts): Words {
  const camera = item instanceof Camera ? item : undefined;
  // A narrow panel cuts off the end.
  const name = camera ? compact([camera.name, findTellingSystem(camera)]).join(' - ') : '';
  if (camera && facts.mode !== mode.configuration) {
    if (!isListed(camera)) {
      return errorWords(formatString(_('Not available on {0}.'), [camera.server.name]), 'videocam_off', name);
    }
    if (facts.mode === mode.live && !hasVideo(camera)) {
      return errorWords(_('VIDEO LOSS'), 'videocam_off', name);
    }
  }
  if (notice === 'blank') return NOTHING;
  if (notice) return noticeWords(notice, item !== undefined);
  if (!camera) return NOTHING;
  if (!hasSupportedCameraFormats(camera)) {
    return errorWords(_('Unsupported Format'), 'videocam_error', name);
  }
  if (settings?.isOf !== keyOf(camera.sourceCamera)) return NOTHING;

  const { osd, name: editedName = camera.name, hasNoFont } = settings;
  const shown = facts.mode === mode.configuration ? editedName : name;
  const parts = describeCamera({ name: shown, server: camera.server }, osd, facts.moment);
  const words = cameraWords(osd, parts, hasNoFont);
  const isClock = words !== NOTHING && facts.moment.kind === 'live' && (osd.time || osd.date);
  return { ...words, isClock };
}
