/*
 * Redraws one scrolling area with different contents and watches whether the area itself takes
 * part in the Tab order.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { render } from '../../../../../test/browser/render';
import { Scrollbars } from './Scrollbars';

test('Tab stops at an area only while it overflows and holds nothing else to stop at', async () => {
  const frame = (content: ReactNode) => (
    <div style={{ position: 'relative', height: 100 }}>
      <Scrollbars className="area">{content}</Scrollbars>
    </div>
  );
  const { container, redraw } = render(frame('Short'));
  const longText = <p key="text" style={{ height: 500 }} />;
  // The frame is 100 pixels high and the text 500, so the first three contents overflow. Tab can't
  // stop at a disabled field, so there the area has to be the stop again.
  const steps = [
    { content: [longText], tabIndex: '0' },
    { content: [longText, <input key="field" />], tabIndex: null },
    { content: [longText, <input key="off" disabled />], tabIndex: '0' },
    { content: 'Short', tabIndex: null },
  ];
  for (const { content, tabIndex } of steps) {
    redraw(frame(content));
    await expect.poll(() => container.querySelector('.area')?.getAttribute('tabindex')).toBe(tabIndex);
  }
});
