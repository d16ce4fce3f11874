import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addSystem } from '../address/testing/addSystem';
import { Tree } from '../kit/tree/Tree';
import { cameraRow } from './cameraRow';
import { showThumbnails } from './showThumbnails';

const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"/>')}`;

test.each([
  { title: 'a still picture of its camera', address: PICTURE, note: 'Not live', pictures: 1 },
  { title: 'that there is none', address: 'data:text/html,Log in', note: 'Loading has failed', pictures: 0 },
])(
  'a row on which the pointer rests shows $title, until the pointer leaves',
  async ({ address, note, pictures }) => {
    const node = document.createElement('div');
    document.body.append(node);
    onTestFinished(() => node.remove());
    const tree = new Tree(node, { label: 'Cameras' });
    showThumbnails(tree);
    const { cameras } = addSystem('1', { cameras: [1, 2] });
    for (const camera of cameras) camera.getThumbnailUrl = () => address;
    tree.draw(cameras.map(cameraRow));

    const thumbnails = () => document.querySelectorAll('.thumbnailContainer');
    await userEvent.hover(page.getByText('Camera 1'));
    await userEvent.hover(page.getByText('Camera 2'));
    await expect.element(page.getByText(note)).toBeVisible();
    expect(thumbnails()).toHaveLength(1);
    expect(document.querySelectorAll('.thumbnailContainer img')).toHaveLength(pictures);
    await userEvent.unhover(page.getByText('Camera 2'));
    expect(thumbnails()).toHaveLength(0);
  },
);
