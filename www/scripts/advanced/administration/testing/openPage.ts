/*
 * Builds a page from its markup and script, starts and shows it, and returns it for a test to work
 * with.
 */
import { onTestFinished } from 'vitest';
import type { SystemRecord } from '../../core/records';
import { ConfigPage } from '../ConfigPage';
import { scripts } from '../scripts';
import { tabScripts } from '../tabScripts';

/** Opens an administration page or tab as its host does. It ends with the test. */
export async function openPage(
  name: string,
  system?: SystemRecord,
  parameters: readonly unknown[] = [],
): Promise<ConfigPage> {
  // Where both lists have a name, the tab's script wins.
  const load = { ...scripts, ...tabScripts }[name];
  if (!load) throw new Error(`There is no page ${name}.`);
  const { markup, start } = await load();
  const container = document.createElement('div');
  container.className = `pageContainer ${name}`;
  container.innerHTML = markup;
  document.body.append(container);
  const page = new ConfigPage(name, container, system?.server.id);
  // Set before the start, where scripts read them.
  page.parameters = parameters;
  // Registered before the start, so a page whose script throws is ended too.
  onTestFinished(() => page.end());
  start(page);
  page.show();
  return page;
}
