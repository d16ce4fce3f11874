import { onTestFinished } from 'vitest';
import { credentials } from '../../www/scripts/ovra.app.bundle/libs/device/credentials';
import { startApp } from '../../www/scripts/ovra.app.bundle/startApp';
import type { MigratedService } from '../../www/scripts/ovra.app.bundle/types/MigratedService';
import { CONTAINER_KEY } from '../../www/scripts/ovra.app.bundle/utils/storage/container';
import { readDocument, writeDocument } from '../../www/scripts/ovra.app.bundle/utils/storage/documents';
import { ownTexts } from '../../www/scripts/ovra.app.bundle/utils/storage/ownTexts';
import type { Documents } from '../../www/scripts/ovra.app.bundle/utils/storage/replaceDocuments';
import { STORAGE_KEYS } from '../../www/scripts/ovra.app.bundle/utils/storage/StorageKeys';
import { forgetRun } from './forgetRun';

type Application = {
  container: HTMLElement;
  /** Ends this run, and begins the next one with only what was stored. */
  restart(): Promise<void>;
};

/** What is stored of a user who has added these web services, and has answered the question about statistics. */
export const withServices = (...services: readonly Partial<MigratedService>[]): Documents => ({
  [CONTAINER_KEY]: {
    service: { services: services.map((service, index) => ({ slug: `web${index + 1}`, ...service })) },
    app: { isStatsDialogConfirmed: true },
  },
});

/**
 * Runs the whole application until the running test ends: a first run, or one that finds `stored`, such as
 * `withServices({ url: demo.url })`. A fake phone is started before it.
 */
export async function startApplication(stored: Documents = {}): Promise<Application> {
  const container = document.body.appendChild(document.createElement('div'));
  container.style.cssText = 'position: fixed; inset: 0';
  let stop = await run(container, stored);
  onTestFinished(() => {
    stop();
    forgetEverything();
    container.remove();
  });

  return {
    container,
    async restart() {
      stop();
      const keys = [CONTAINER_KEY, ...STORAGE_KEYS.map(({ key }) => key)];
      const documents = Object.fromEntries(keys.map((key) => [key, readDocument(key)]));
      const others = Object.entries({ ...localStorage }).filter(([key]) => !keys.includes(key));
      forgetEverything();
      for (const [key, text] of others) localStorage.setItem(key, text);
      stop = await run(container, documents);
    },
  };
}

async function run(container: Element, stored: Documents): Promise<() => void> {
  await credentials.open(); // passwords go there
  for (const [key, content] of Object.entries(stored)) writeDocument(key, () => content);
  return startApp(container);
}

function forgetEverything(): void {
  forgetRun();
  localStorage.clear();
  ownTexts.forget();
}
