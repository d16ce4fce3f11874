/*
 * Runs tellOutside against a host page that brings only some components, one of which throws.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { tellOutside } from './outside';

test('components of the host page are told with what they are, and what it lacks or what fails there does no harm', () => {
  const failing = vi.fn(() => {
    throw new Error('not ready');
  });
  const application = {
    seen: [] as string[],
    modeChanged(mode: string) {
      // Reads its own object, so the function would fail if it were called detached from it.
      this.seen.push(mode);
    },
  };
  globalThis.KZRC = { Actions: { ApplicationActions: application, PanelActions: { itemDetached: failing } } };
  onTestFinished(() => {
    // tellOutside keeps the completed object in this global, where it would otherwise outlast the
    // test.
    globalThis.KZRC = undefined;
  });

  tellOutside(({ Actions }) => Actions.ApplicationActions.modeChanged('live'));
  tellOutside(({ Actions }) => Actions.PanelActions.itemDetached(3));
  tellOutside(({ Component }) => Component.initializeClientSettings(document.body));

  expect(application.seen).toEqual(['live']);
  expect(failing).toHaveBeenCalledWith(3);
});
