import type { Callback } from '../../api-v2/request/call';

/** Asks a search on the web service for something. Resolves to nothing where that fails. */
export const askSearch = <Result>(
  operate: (callback: Callback<[Result]>) => void,
): Promise<Result | undefined> =>
  new Promise((resolve) => operate(({ success }, result) => resolve(success ? result : undefined)));
