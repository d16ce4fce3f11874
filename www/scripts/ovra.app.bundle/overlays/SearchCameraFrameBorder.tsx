/*
 * Picks a panel's frame colour from the metadata types that the search store gives for the shown
 * time, and leaves the drawing to `FrameBorder`.
 */
import { type MetadataType, MetadataTypes } from '../libs/search/Metadata';
import { useStores } from '../libs/useStores';
import SearchStore from '../stores/SearchStore';
import type { Camera } from '../types/Camera';
import { FrameBorder } from './FrameBorder';
import { type FrameBorderColor, FrameBorderColors } from './FrameBorderColors';
import type { OverlayProps } from './OverlayProps';

/** A frame in the colour of what had the camera record at the time that is shown. */
export function SearchCameraFrameBorder({ camera, children }: Partial<OverlayProps>) {
  const color = useStores(() => camera && getRecordedColor(camera));
  return <FrameBorder color={color}>{children}</FrameBorder>;
}

function getRecordedColor(camera: Camera): FrameBorderColor | undefined {
  const time = SearchStore.getShownTime();
  // Without a shown time the list is empty, so no type matches and no frame is drawn.
  const types = time ? SearchStore.getMetadataEventTypesForTime(camera, time) : [];
  return WEIGHTIEST_FIRST.find(([type]) => types.includes(type))?.[1];
}

/**
 * The order decides: with motion and alarm at the same time, `find` stops at alarm.
 */
const WEIGHTIEST_FIRST: readonly [MetadataType, FrameBorderColor][] = [
  [MetadataTypes.alarm, FrameBorderColors.alarm],
  [MetadataTypes.motion, FrameBorderColors.motion],
  [MetadataTypes.freeRun, FrameBorderColors.freeRun],
];
