import { Poll } from '../common/Poll';
import { UxConstants } from '../libs/UxConstants';
import APIFetchStore from '../stores/APIFetchStore';
import { getPeerKey, type Peer } from '../types/Peer';

type KeepAlivePollProps<Kept extends Peer> = {
  peer: Kept;
  action: (peer: Kept) => void;
};

/**
 * Repeats a call about a recorder or a web service, often enough that nothing of it expires. What is being logged in to anew has
 * no need of it, and somebody else may have its address until it is found. Draws nothing.
 */
export function KeepAlivePoll<Kept extends Peer>({ peer, action }: KeepAlivePollProps<Kept>) {
  return (
    <Poll action={callUnlessWaiting<Kept>} args={[action, peer]} interval={UxConstants.interval.keepAlive} />
  );
}

function callUnlessWaiting<Kept extends Peer>(action: (peer: Kept) => void, peer: Kept): void {
  if (!APIFetchStore.isRefreshing(getPeerKey(peer))) action(peer);
}
