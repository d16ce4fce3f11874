/*
 * Tests when the progress bar is shown, which buttons its small and large forms have, and how long
 * its band is animated. Taps are noted in a shared log, so that one comparison covers their order
 * and their number. The animation is read from the browser itself.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import { ProgressBar } from './ProgressBar';

const log: string[] = [];
const note = (what: string) => () => void log.push(what);

const button = (name: string) => page.getByRole('button', { name });

// The limit lies at one second: a max of 0.5 shows nothing, while 1 does.
test.each([
  { what: 'without a time', bar: <ProgressBar text="Night Round" />, shown: 0 },
  { what: 'of less than a second', bar: <ProgressBar text="Night Round" max={0.5} />, shown: 0 },
  { what: 'that is hidden', bar: <ProgressBar text="Night Round" max={9} display={false} />, shown: 0 },
  { what: 'of a second', bar: <ProgressBar text="Night Round" max={1} />, shown: 1 },
])('of a bar $what there are $shown', ({ bar, shown }) => {
  render(bar);
  expect(page.getByText('Night Round').elements()).toHaveLength(shown);
});

test('only the large strip has ways forward and back, and each button does only what it says', async () => {
  // The log belongs to the whole file, so it is emptied before use.
  log.length = 0;
  const draw = (isExpanded: boolean) => (
    <ProgressBar
      isExpanded={isExpanded}
      max={30}
      text="Night Round"
      onTap={note('tap')}
      onCloseTap={note('close')}
      onNextTap={note('next')}
      onPreviousTap={note('previous')}
    />
  );
  const { redraw } = render(draw(false));
  expect(button('Next').query()).toBeNull();
  await userEvent.click(button('Close'));
  await userEvent.click(button('Night Round'));
  redraw(draw(true));
  for (const name of ['Previous', 'Next', 'Close']) await userEvent.click(button(name));
  await userEvent.click(button('Night Round'));
  // The first two entries come from the small strip, the other four from the large one. A button
  // whose tap also reached the strip would add another 'tap'.
  expect(log).toEqual(['close', 'tap', 'previous', 'next', 'close', 'tap']);
});

test('the band grows over the time of a round while that runs, and is gone when it stops', async () => {
  const draw = (progress: number, playState = true) => (
    <ProgressBar max={30} text="Night Round" progress={progress} playState={playState} />
  );
  const { redraw } = render(draw(0));
  // The browser gives durations in milliseconds, so 30000 becomes 30 and can be compared with max.
  const durations = () =>
    document.getAnimations().map(({ effect }) => Number(effect?.getTiming().duration) / 1000);
  expect(durations()).toEqual([]);
  redraw(draw(1));
  // The animation lasts the whole round of 30 seconds, not the 29 that remain after a progress of
  // 1.
  expect(durations()).toEqual([30]);
  redraw(draw(2, false));
  expect(durations()).toEqual([]);
});
