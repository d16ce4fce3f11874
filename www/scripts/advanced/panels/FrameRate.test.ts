/*
 * Feeds the frame rate with messages from the bus and reads what it writes into its nodes. Both
 * parts run without a pause, so the display's own timer can't add a second in between.
 */
import { expect, onTestFinished, test } from 'vitest';
import { publish } from '../core/bus';
import { mode } from '../core/types';
import { StateManager } from '../systems/StateManager';
import { FrameRate } from './FrameRate';

new StateManager();

test('the frame rate is taken over five seconds, and stands above the search bar', () => {
  const container = document.createElement('p');
  const frameRateNode = document.createElement('span');
  new FrameRate({ container, frameRateNode });
  onTestFinished(() => publish('modeChange', mode.configuration));
  const pass = (seconds: number, frames: number) =>
    Array.from({ length: seconds }, () => {
      for (let frame = 0; frame < frames; frame++) publish('frameLoaded');
      publish('refreshFrameRate');
      return frameRateNode.textContent;
    });
  expect(frameRateNode.textContent).toBe('0.00 fps');
  expect(pass(5, 30).at(-1)).toBe('30.00 fps');
  // Each empty second pushes one with 30 frames out of the five: 120 / 5 is 24, then 90 / 5 is 18,
  // down to 0.
  expect(pass(5, 0)).toEqual(['24.00 fps', '18.00 fps', '12.00 fps', '6.00 fps', '0.00 fps']);

  publish('searchBarResized', { height: 250, width: 900 });
  publish('modeChange', mode.live);
  // The browser gives a length of 0 back as 0px.
  expect(container.style.bottom).toBe('0px');
  publish('modeChange', mode.search);
  expect(container.style.bottom).toBe('250px');
  publish('searchBarResized', { height: 300, width: 900 });
  expect(container.style.bottom).toBe('300px');
});
