/*
 * Moves a pointer over two camera rows and checks the note, the number of boxes and the height of
 * the picture, and that nothing is left when the pointer has gone. Pictures come from data
 * addresses, so no system has to answer.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { CameraResolution } from '../../api-v2/video/Camera';
import { addSystem } from '../address/testing/addSystem';
import { Tree } from '../kit/tree/Tree';
import { cameraRow } from './cameraRow';
import { showThumbnails } from './showThumbnails';

const picture = (width: number, height: number) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"/>`)}`;

test.each([
  { title: 'a still picture of its camera', address: picture(160, 90), note: 'Not live', heights: [90] },
  { title: 'all that an analogue one sees', address: picture(176, 72), note: 'Not live', heights: [144] },
  { title: 'that there is none', address: 'data:text/html,Log in', note: 'Loading has failed', heights: [] },
])(
  'a row on which the pointer rests shows $title, until the pointer leaves',
  async ({ address, note, heights }) => {
    const node = document.createElement('div');
    document.body.append(node);
    onTestFinished(() => node.remove());
    const tree = new Tree(node, { label: 'Cameras' });
    showThumbnails(tree);
    const { cameras } = addSystem('1', { cameras: [1, 2] });
    for (const camera of cameras) {
      // Both cameras get the same resolution; only the picture of 176 by 72 is expected at twice
      // its height, 144, while 160 by 90 stays at 90.
      camera.resolution = new CameraResolution(704, 288);
      camera.getThumbnailUrl = () => address;
    }
    tree.draw(cameras.map(cameraRow));

    const thumbnails = () => document.querySelectorAll('.thumbnailContainer');
    await userEvent.hover(page.getByText('Camera 1'));
    await userEvent.hover(page.getByText('Camera 2'));
    // This waits through the hover time and the load, since either note appears only after both.
    await expect.element(page.getByText(note)).toBeVisible();
    expect(thumbnails()).toHaveLength(1);
    const pictures = [...document.querySelectorAll<HTMLImageElement>('.thumbnailContainer img')];
    expect(pictures.map(({ offsetHeight }) => offsetHeight)).toEqual(heights);
    await userEvent.unhover(page.getByText('Camera 2'));
    // The box must go with the abort itself, long before its time of showing is over.
    expect(thumbnails()).toHaveLength(0);
  },
);
