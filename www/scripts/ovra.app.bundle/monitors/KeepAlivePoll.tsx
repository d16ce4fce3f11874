import { Poll } from '../common/Poll';
import { UxConstants } from '../libs/UxConstants';
import APIFetchStore from '../stores/APIFetchStore';
import { getSourceKey, type Source } from '../types/Source';

type KeepAlivePollProps<Kept extends Source> = {
  source: Kept;
  action: (source: Kept) => void;
};

/**
 * Repeats a call about a recorder or a web service, often enough that nothing of it expires. What is being logged in to anew has
 * no need of it, and somebody else may have its address until it is found. Draws nothing.
 */
export function KeepAlivePoll<Kept extends Source>({ source, action }: KeepAlivePollProps<Kept>) {
  return (
    <Poll
      action={callUnlessWaiting<Kept>}
      args={[action, source]}
      interval={UxConstants.interval.keepAlive}
    />
  );
}

function callUnlessWaiting<Kept extends Source>(action: (source: Kept) => void, source: Kept): void {
  if (!APIFetchStore.isRefreshing(getSourceKey(source))) action(source);
}
