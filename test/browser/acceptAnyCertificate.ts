import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

/** What Vitest's own type of the session lacks. */
type Session = { send(method: string, parameters: object): Promise<void> };

/** Lets the running test reach demo web services over HTTPS: their certificates are of their own making. */
export async function acceptAnyCertificate(): Promise<void> {
  const ignore = (ignore: boolean) =>
    (cdp() as unknown as Session).send('Security.setIgnoreCertificateErrors', { ignore });
  onTestFinished(() => ignore(false));
  await ignore(true);
}
