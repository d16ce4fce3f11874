import { addressOf, type Service } from './Viewer';

let service: Service | undefined;

/** What is under way. One question for each failure would take all connections, while a web service hangs. */
let question: Promise<void> | undefined;

/** A web service that has restarted has another key, and refuses whoever names the old one. */
export function renewKey(): Promise<void> {
  question ??= askForKey().finally(() => {
    question = undefined;
  });
  return question;
}

async function askForKey(): Promise<void> {
  const { KZWEB2, kzweb } = window;
  service ??= KZWEB2 && new KZWEB2.Service(new URL(addressOf(''), location.href).href);
  const key = await new Promise<string | undefined>((resolve) => {
    if (service) service.getResourceKey((_status, present) => resolve(present));
    else resolve(undefined);
  });
  if (key) kzweb.key = key;
}
