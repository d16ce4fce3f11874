import { steadyNow } from '@brinmoor/chain';
import { onTestFinished } from 'vitest';
import { noteListTime } from '../../www/scripts/ovra.app.bundle/actions/listings';
import { askForNeeds } from '../../www/scripts/ovra.app.bundle/utils/askForNeeds';
import type { renewList } from '../../www/scripts/ovra.app.bundle/utils/renewList';

/**
 * Until the running test ends, recorders that are never asked have nothing new to list: whoever looks for what they lack hears at
 * once that there is no such thing.
 */
export function answerNeeds(): void {
  const answer: typeof renewList = (server, call, onAnswer) =>
    queueMicrotask(() => {
      noteListTime(server, call, steadyNow());
      onAnswer(true);
    });
  onTestFinished(askForNeeds(answer, 0));
}
