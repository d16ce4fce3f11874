import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import { stopClock } from '../../../../test/browser/stopClock';
import { UxConstants } from '../libs/UxConstants';
import { late } from './late';

const Frame = ({ children }: { children?: ReactNode }) => <section aria-label="Frame">{children}</section>;

test('a component that cannot be loaded at first comes by itself, and what it wraps is there meanwhile', async () => {
  stopClock();
  const load = vi.fn(async () => Frame).mockRejectedValueOnce(new Error('no network'));
  const LateFrame = late(load);
  const { container } = render(<LateFrame>Picture</LateFrame>);
  expect(container).toHaveTextContent('Picture');

  await vi.advanceTimersByTimeAsync(UxConstants.interval.medium);
  vi.useRealTimers();
  await expect.element(page.getByRole('region', { name: 'Frame' })).toHaveTextContent('Picture');
  expect(load).toHaveBeenCalledTimes(2);
});
