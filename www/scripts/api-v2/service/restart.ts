import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import type { Callback } from '../request/call';
import type { Service } from '../Service';

/** `service` is there exactly when the web service is back. */
export type RestartCallback = Callback<[service: Service, isBack: boolean]>;

/**
 * Waits until a web service that restarts answers reliably again.
 * @param pollingInterval milliseconds before each question, the first one included
 * @param pollingMaxRetries how many unanswered questions to bear in all
 * @param pollingConfirmationsRequired how many answers must come without a failure between them
 */
export function notifyOnServiceRestart(
  callback: RestartCallback,
  service: Service,
  pollingInterval: number,
  pollingMaxRetries: number,
  pollingConfirmationsRequired: number,
): void {
  let confirmations = 0;
  let retries = 0;

  const waitAndAsk = () => setTimeout(ask, pollingInterval);
  const ask = () =>
    ajax(
      {
        url: service.url() + urls.version,
        data: service.isXss() ? { output: 'json' } : {},
        dataType: 'text', // any answer shows that the web service is there
        success: onAnswer,
        error: onFailure,
      },
      service,
    );

  const onAnswer = () => {
    confirmations += 1;
    if (confirmations < pollingConfirmationsRequired) waitAndAsk();
    else callback(new ResponseStatus(true), service, true);
  };
  const onFailure = () => {
    confirmations = 0;
    retries += 1;
    if (retries <= pollingMaxRetries) waitAndAsk();
    else {
      const errorText = 'An error occurred when restarting the web service.';
      callback(new ResponseStatus(false, errorText), undefined, false);
    }
  };

  waitAndAsk();
}
