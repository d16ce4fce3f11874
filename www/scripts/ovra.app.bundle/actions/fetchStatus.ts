import * as KZWEB2 from '../../api-v2';
import { Logger } from '../libs/Logger';
import { askForState, stateKeys } from '../libs/stateReports';
import { reportOutcome } from './reportOutcome';
import ServerActions from './ServerActions';
import { takeTriggerStates } from './triggerStates';

const logger = Logger.getLogger('fetchStatus');

/**
 * Asks what cameras, soft triggers and maps report right now, and resolves once there is an answer, or won't be any. It is no part of
 * its action, since the first screen has nothing to ask for.
 */
export function fetchStatus(server: KZWEB2.Server, items: readonly object[]): Promise<void> {
  const { fetchStatusSuccess, fetchStatusError } = ServerActions;
  const request = askForState();
  const succeed = (_server: KZWEB2.Server, { cameras, triggers, maps }: KZWEB2.Status) => {
    askForState().answer(stateKeys.cameras(server)); // as of now, or who always answers late would seem silent in between
    const known = takeTriggerStates(request, items, triggers);
    fetchStatusSuccess(server, new KZWEB2.Status(server, cameras, known, maps));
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
