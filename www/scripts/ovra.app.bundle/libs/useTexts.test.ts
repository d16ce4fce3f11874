/*
 * Starts the whole application in a browser, against a demo server and a faked phone, and opens
 * the cameras page while its texts are still English. Only then is a locale set whose every text
 * carries a mark, and the headings and labels on the page must all have followed.
 */
import { Locale } from '@brinmoor/localization';
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { serverDefaults } from '../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../test/browser/startApplication';
import ApplicationActions from '../actions/ApplicationActions';
import StartupStore from '../stores/StartupStore';
import { PageTypes } from './PageTypes';

/** Translates every text, and leaves names as they are. */
class AnyText extends Map<string, string> {
  /**
   * Answers for any key although the map holds no entries, so no text can be missing from this
   * locale.
   */
  override get(text: string): string {
    return `${text}°`;
  }
}

test('texts that come late take the place of the English ones, in every row and panel', async () => {
  startFakePhone();
  const demo = await startDemo({ recorders: ['depot'] });
  await demo.pauseStreams();
  const administrator = { ...serverDefaults, username: 'admin', password: 'harbour' };
  await startApplication(withServices({ url: demo.url, serverDefaults: administrator }));
  await expect.poll(StartupStore.isComplete).toBe(true);
  ApplicationActions.changePage(PageTypes.cameras);
  await expect.element(page.getByRole('button', { name: 'Expand' }).first()).toBeVisible();

  // Registered before the locale is set, so that the global one goes back even when an expectation
  // below fails.
  onTestFinished(() => KZ.setLocale(undefined));
  // React has to finish drawing here, because the next statement reads the page once and doesn't
  // poll.
  flushSync(() => KZ.setLocale(new Locale('de', [{ texts: new AnyText() }])));
  const names = [...document.querySelectorAll('h1, [aria-label]')].map(
    (named) => named.ariaLabel ?? named.textContent,
  );
  expect(names).toEqual(expect.arrayContaining(['Cameras°', 'Menu°', 'Expand°']));
  // One row or panel that wasn't drawn again would leave the bare word in the list.
  expect(names).not.toContain('Expand');
});
