import { Poll } from '../common/Poll';
import { UxConstants } from '../libs/UxConstants';

const KEEP_ALIVE_INTERVAL = UxConstants.interval.keepAlive;

type KeepAlivePollProps<Source> = {
  source: Source;
  action: (source: Source) => void;
  interval?: number | undefined;
};

/** Repeats a call about a recorder or a web service, often enough that nothing of it expires. Draws nothing. */
export function KeepAlivePoll<Source>({
  source,
  action,
  interval = KEEP_ALIVE_INTERVAL,
}: KeepAlivePollProps<Source>) {
  return <Poll action={action} args={[source]} interval={interval} />;
}
