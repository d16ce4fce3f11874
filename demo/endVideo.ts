import { deleteView, viewsOn } from './digitalViews';
import type { Site } from './Site';
import type { Camera, Recorder } from './site/records';

/** Ends what shows the cameras, and the digital-PTZ views that were made of them. */
export function endVideo({ streams }: Site, recorder: Recorder, cameras: readonly Camera[]): void {
  const views = viewsOn(recorder).filter(({ source }) => cameras.includes(source));
  for (const view of views) deleteView({ recorder }, view);
  for (const camera of [...cameras, ...views.map((view) => view.camera)]) streams.closeThose(camera);
}
