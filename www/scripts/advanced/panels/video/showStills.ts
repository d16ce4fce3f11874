/*
 * Loops while `stills.next` holds a frame: fetchStill gets the picture, showStill passes it to the
 * panel, and a frame queued meanwhile starts another round. Which frame it is gets settled only
 * when `take` runs, so a newer one replaces the older instead of waiting behind it.
 */
import { pauseAfter, sleep } from '@brinmoor/renderer/parts';
import { publish } from '../../core/bus';
import type { PanelMetadataConfig, Stills } from '../PanelMetadataManager';
import { fetchStill } from './fetchStill';

/** Shows one frame after the other, until the newest one stands in the panel. One that fails is asked for until it comes. */
export async function showStills(
  { index, item, showStill, explain }: PanelMetadataConfig,
  stills: Stills,
  signal: AbortSignal,
): Promise<void> {
  let failures = 0;
  while (stills.next && !signal.aborted) {
    let still = stills.next;
    const take = () => {
      still = stills.next ?? still;
      stills.next = undefined;
      return stills.hasRecording ? still : undefined;
    };
    const onLate = () => stills.hasRecording && explain('late');
    const task = { camera: item, size: stills.size, take, onLate, signal };
    const picture = await fetchStill(task).catch(() => 'failed' as const);
    if (picture === 'failed') {
      if (signal.aborted) return;
      if (stills.hasRecording) explain('broken');
      publish('stillFailed');
      // A success doesn't reset the count, so one call pauses with 0, 1, 2 and so on. An abort
      // cuts the pause short.
      await sleep(pauseAfter(failures++), signal).catch(() => {});
      // Puts the failed frame back only if no newer one has arrived during the pause.
      if (stills.hasRecording) stills.next ??= still;
    } else if (signal.aborted || !stills.hasRecording) picture?.close();
    else if (picture) {
      stills.shown = still;
      showStill(picture);
      picture.close();
      if (item.server.osd) publish('setSearchOsd', index, still.time);
      else publish('setTextOsd', index, '');
    } else explain('empty');
  }
}
