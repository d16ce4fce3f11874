/*
 * Draws a camera's text over its panel, and asks for its current settings once the panel has a
 * frame. `CameraOSD` waits for id, camera and slot, `PanelText` reads the settings from the
 * stores, and `OSD` writes the line.
 */
import { useEffect } from 'react';
import CameraActions from '../actions/CameraActions';
import { useStores } from '../libs/useStores';
import { Position } from '../libs/video/OSD';
import CameraStore from '../stores/CameraStore';
import FrameStore from '../stores/FrameStore';
import PanelStore from '../stores/PanelStore';
import { type Camera, recorderCameraOf } from '../types/Camera';
import { OSD } from './OSD';
import type { OverlayProps } from './OverlayProps';

/** Writes the camera's on-screen text over its picture. */
export const CameraOSD = ({ id, camera, slot, children }: Partial<OverlayProps>) => (
  <>
    {id !== undefined && camera && slot !== undefined && <PanelText id={id} camera={camera} slot={slot} />}
    {children}
  </>
);

type PanelTextProps = { id: string; camera: Camera; slot: number };

function PanelText({ id, camera, slot }: PanelTextProps) {
  const { osd, isWanted } = useStores(() => ({
    osd: CameraStore.getOsdForCamera(camera),
    isWanted: PanelStore.getDisplay(id).osd,
  }));
  const source = recorderCameraOf(camera)?.sourceCamera;
  const lastUpdated = osd?.lastUpdated;

  // What can change of the text is no reason to keep the first picture waiting.
  useEffect(() => {
    // Without a source camera there is nobody to ask; text from the camera store is still drawn.
    if (!source) return;
    // A new `lastUpdated` in the store runs the effect again, with that value in the request.
    const ask = () => CameraActions.getOsdInfo.defer({ camera: source, lastUpdated });
    if (FrameStore.getFrameTimeForSlot(id, slot)) return ask();
    // The first frame is enough: the listener removes itself before asking. If the panel goes
    // earlier, the cleanup below removes it.
    const stop = FrameStore.listenToSlot(id, slot, () => {
      stop();
      ask();
    });
    return stop;
  }, [id, slot, source, lastUpdated]);

  const isShown = isWanted && osd && osd.position !== Position.none && osd.content.length > 0;
  return isShown && <OSD id={id} camera={camera} slot={slot} osd={osd} />;
}
