import type { Camera } from '../../../api-v2/video/Camera';
import { isView } from '../../items/isView';

type Question = { readonly camera: Camera; readonly direction: string; readonly answer: Promise<boolean> };

/** The last question. Its answer serves the press that follows. */
let latest: Question | undefined;
let underWay: Promise<unknown> = Promise.resolve();

/**
 * Whether a camera has room left in a direction. One question is under way at most, and of those that wait for its answer only
 * the latest is asked. The others count as answered with yes: a move that leads nowhere does no harm.
 */
export function canMove(camera: Camera, direction: string): Promise<boolean> {
  if (!isView(camera)) return Promise.resolve(true); // nobody knows where a motor ends
  if (latest?.camera === camera && latest.direction === direction) return latest.answer;
  const question: Question = {
    camera,
    direction,
    answer: underWay.then(() => latest !== question || ask(camera, direction)),
  };
  latest = question;
  underWay = question.answer;
  return question.answer;
}

/** Has the next question asked, also when it is the same: something has moved, or may have. */
export function forgetRoom(): void {
  latest = undefined;
}

const ask = (camera: Camera, direction: string): Promise<boolean> =>
  new Promise((resolve) => {
    camera.ptzCanMove(({ success }, isPossible = false) => resolve(success && isPossible), direction);
  });
