import { errors } from '../head/errors';
import type { Service } from '../Service';
import { ajax, COMMAND_PATIENCE } from './ajax';
import { isRefusedStatus } from './answers';
import { readReply } from './call';
import type { Request } from './Request';
import { readBareValue } from './replyText';

/** What has come of a command. `unanswered`: nobody can say whether it was carried out. */
export type Answer = 'accepted' | 'refused' | 'unanswered';

export type Command = Pick<Request, 'method' | 'data' | 'timeout' | 'signal' | 'outlivesPage'> & {
  path: string;
};

/** Sends what a camera, a trigger or the like is to do. What hasn't left in its time never does. */
export function sendCommand(
  service: Service,
  { path, ...command }: Command,
  onAnswer: (answer: Answer) => void,
): void {
  const request = {
    url: service.url() + path,
    method: 'POST',
    timeout: COMMAND_PATIENCE,
    ...command,
  } as const;
  const success = (reply: unknown) => onAnswer(readAnswer(reply));
  const error = ({ status }: { status: number }) => onAnswer(answerOf(status));
  ajax({ ...request, dataType: 'text', success, error }, service, true);
}

const texts: readonly string[] = Object.values(errors);

/** Some web services say a mere word, or nothing. The page of a log-in or of a proxy, or half a reply, is no answer. */
export function readAnswer(reply: unknown): Answer {
  const fromText = (text: string) => (/^[<{["]/.test(text) ? undefined : { success: !texts.includes(text) });
  const reading = readReply(readBareValue(reply, fromText), () => []);
  if (!('errorText' in reading)) return 'accepted';
  return reading.isRefused ? 'refused' : 'unanswered';
}

/** What a request says that has failed, by its HTTP status. */
export const answerOf = (status: number): Answer => (isRefusedStatus(status) ? 'refused' : 'unanswered');
