import { addressOf, keepForService, type Service } from './Viewer';

type KeySource = {
  service?: Service;
  /** What is under way. One question for each failure would take all connections, while a web service hangs. */
  question?: Promise<void>;
};

const getSource = keepForService((): KeySource => ({}));

/** A web service that has restarted has another key, and refuses whoever names the old one. */
export function renewKey(): Promise<void> {
  const source = getSource();
  source.question ??= askForKey(source).finally(() => {
    source.question = undefined;
  });
  return source.question;
}

async function askForKey(source: KeySource): Promise<void> {
  const { KZWEB2, kzweb } = window;
  source.service ??= KZWEB2 && new KZWEB2.Service(new URL(addressOf(''), location.href).href);
  const { service } = source;
  const key = await new Promise<string | undefined>((resolve) => {
    if (service) service.getResourceKey((_status, present) => resolve(present));
    else resolve(undefined);
  });
  if (key && source === getSource()) kzweb.key = key;
}
