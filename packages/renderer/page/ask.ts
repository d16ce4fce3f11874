import type { Callback } from '../../../www/scripts/api-v2';

/** The results of an operation of the client library. */
export function ask<Data extends unknown[]>(operation: (callback: Callback<Data>) => void): Promise<Data> {
  return new Promise((resolve, reject) =>
    operation((status, ...data) => {
      if (status.success) resolve(data as Data);
      else reject(new Error(`The web service could not be read. ${status.errorText}`));
    }),
  );
}
