/*
 * Runs the whole page in a browser against a test service, from the address query to the frames on
 * screen. Each case goes the way of `main.tsx`: options are read, cameras are found, then the page
 * is rendered with both.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { between } from '../testing/testRecording';
import { render, startTestRoom } from '../testing/testRoom';
import { findCameras } from './findCameras';
import { Page } from './Page';
import { readOptions } from './readOptions';

const { start, end } = between(0, 60);
const range = `start=${start.toISOString()}&end=${end.toISOString()}`;

test.each([
  { shows: 'live video', query: 'kind=websocket-h264' },
  { shows: 'recorded video', query: range },
  { shows: 'recorded video of an older web service', query: range, version: '9.6.0.0' },
  { shows: 'the cloud archive', query: `${range}&kind=cloud-drive-mp4` },
])('the page shows $shows, with a clock in every panel', async ({ query, version }) => {
  const { host } = await startTestRoom({ version });
  const options = readOptions(new URLSearchParams(`service=${host}&panels=2&${query}`));
  const site = await findCameras(options);
  render(
    <div style={{ height: 400 }}>
      <Page options={options} site={site} />
    </div>,
  );
  // A clock stays empty until its panel gets a frame, so a name such as "Camera 1 15:42:07" proves
  // that video arrived.
  await expect
    .poll(() => page.getByRole('button', { name: /^Camera \d \d\d:\d\d:\d\d$/ }).elements())
    .toHaveLength(2);
});
