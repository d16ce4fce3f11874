/*
 * Renders a preview page in a browser, imitates a soft keyboard by shrinking the visual viewport,
 * and checks that the preview and the focused field still fit above it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../../test/browser/render';
import { PreviewPage } from './PreviewPage';

test('on an upright tablet the preview stays above the field that is typed into', async () => {
  await page.viewport(768, 1000);
  render(
    <div style={{ height: 1000 }}>
      <PreviewPage
        header="View"
        isPreviewShared
        preview={({ width, height }) => <img alt="Yard" style={{ width, height }} />}
      >
        <input type="text" aria-label="Name" />
      </PreviewPage>
    </div>,
  );
  const field = page.getByLabelText('Name').element() as HTMLElement;
  const preview = () => page.getByAltText('Yard').element().getBoundingClientRect();
  const before = preview().height;

  field.focus();
  // Replacing the getter fires no event, so the resize has to be dispatched by hand.
  const keyboard = vi.spyOn(VisualViewport.prototype, 'height', 'get').mockReturnValue(600);
  onTestFinished(() => keyboard.mockRestore());
  window.visualViewport?.dispatchEvent(new Event('resize'));

  // The layout follows the event with a delay, so the field is measured only after the preview has
  // changed its height.
  await expect.poll(() => preview().height).not.toBe(before);
  const { top, bottom } = field.getBoundingClientRect();
  // 768 px of width against 600 px in sight would pass for landscape, yet the preview must stay
  // above the field, not beside it.
  expect(preview().bottom).toBeLessThanOrEqual(top);
  expect(bottom).toBeLessThanOrEqual(600);
});
