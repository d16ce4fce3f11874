import * as KZWEB2 from '../../api-v2';
import { Logger } from '../libs/Logger';
import { askForState, stateKeys } from '../libs/stateReports';
import { reportOutcome } from './reportOutcome';
import ServerActions from './ServerActions';
import { takeTriggerStates } from './triggerStates';

const logger = Logger.getLogger('fetchStatus');

let questionCount = 0;

/** The number of the question whose answer has told the states of a recorder's cameras. */
const answered = new WeakMap<KZWEB2.Server, number>();

/**
 * Asks what cameras, soft triggers and maps report right now, and resolves once there is an answer, or won't be any. It is no part of
 * its action, since the first screen has nothing to ask for.
 */
export function fetchStatus(server: KZWEB2.Server, items: readonly object[]): Promise<void> {
  const { fetchStatusSuccess, fetchStatusError } = ServerActions;
  const request = askForState();
  const question = ++questionCount;
  const succeed = (_server: KZWEB2.Server, { cameras, triggers, maps }: KZWEB2.Status) => {
    const known = takeTriggerStates(request, items, triggers);
    const status = new KZWEB2.Status(server, cameras, known, maps);
    const isNews = question > (answered.get(server) ?? 0);
    const tellsCameras = isNews && items.some((item) => item instanceof KZWEB2.Camera);
    if (tellsCameras) {
      answered.set(server, question);
      askForState().answer(stateKeys.cameras(server)); // as of now, or who always answers late would seem silent in between
    }
    fetchStatusSuccess(server, status, tellsCameras);
  };
  const fail = () => {
    takeTriggerStates(request, items, []);
    fetchStatusError(server);
  };
  ServerActions.fetchStatus(server, items);
  const report = reportOutcome(logger, 'fetch status', server, succeed, fail);
  return new Promise((resolve) => {
    server.getStatus((...answer) => {
      report(...answer);
      resolve();
    }, items);
  });
}
