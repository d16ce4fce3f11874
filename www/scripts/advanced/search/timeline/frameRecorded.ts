/*
 * Looks up, for each panel with a camera, the flag of the recording at the given instant, and
 * publishes either a frame color for that panel or the removal of its frame.
 */
import { metadataFlags } from '../../../api-v2/head/metadataFlags';
import { Camera } from '../../../api-v2/video/Camera';
import type { Metadata } from '../../../api-v2/video/Metadata';
import { publish } from '../../core/bus';
import { state } from '../../state/state';
import { stretchesOf } from '../stretches';

const colors = {
  [metadataFlags.alarm]: 'var(--frame-alarm)',
  [metadataFlags.motion]: 'var(--frame-motion)',
  [metadataFlags.freeRun]: undefined,
};

/** Frames each panel by why its camera was recorded at a time. */
export function frameRecorded(metadata: Metadata, instant: Date): void {
  const stretches = stretchesOf(metadata);
  for (const [panel, item] of state.currentPanelItems.items.entries()) {
    // Panels that hold anything else are skipped, so their frames stay as they are.
    if (!(item instanceof Camera)) continue;
    const flag = stretches.flagAt(item, instant);
    // No flag and a free run both end in undefined here, so either one removes a frame left from
    // an earlier instant.
    const color = flag && colors[flag];
    if (color) publish('setFrameBorderPanel', panel, color);
    else publish('removeFrameBorderPanel', panel);
  }
}
