/*
 * Draws each exhibit in a real browser and presses the buttons that it has at first. It fails on a
 * logged error, an error event or content wider than the screen.
 */
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../test/browser/render';
import type { Exhibit } from './Exhibit';

/**
 * Eager, since `test.each` needs the titles while the tests are being declared.
 */
const exhibits = import.meta.glob<Exhibit>('./exhibits/*.tsx', { eager: true, import: 'default' });

test.each(Object.values(exhibits))(
  '$title: every widget is drawn without an error, down to the narrowest phone',
  async ({ Show }) => {
    // Collecting starts before `render`, so that errors of the first drawing count too.
    const errors: unknown[] = [];
    vi.spyOn(console, 'error').mockImplementation((...details) => void errors.push(details));
    const onError = (event: Event) => void errors.push(event);
    window.addEventListener('error', onError, true); // also for what an element fails to load
    onTestFinished(() => {
      vi.restoreAllMocks();
      window.removeEventListener('error', onError, true);
    });

    await page.viewport(320, 568);
    const { container } = render(<Show />);
    // What covers the window is opened by a button.
    for (const button of container.querySelectorAll('button')) flushSync(() => button.click());
    // Another font gives other widths, so the measuring waits for the real ones.
    await document.fonts.ready;
    expect(errors).toEqual([]);
    expect(container.scrollWidth).toBe(container.clientWidth);
  },
);
