/*
 * Describes two edits of one fixed camera, its name and the position of its on-screen text. Both
 * readers return the name first and the position second, as strings, because editFigures.ts
 * compares the two lists item by item.
 */
import type { Locator } from 'playwright';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type Ask, apply, type Edit } from './Edit';

const camera = `${cameraIds.frontDoor}`;

const cameraPage = {
  page: 'pageSystemCameraSettings',
  camera,
  path: urls.camera,
  method: 'POST' as const,
  send: apply,
  readShown: async (form: Locator) => [
    await form.locator('input.name').inputValue(),
    await form.locator('.osdPosition').inputValue(),
  ],
  // The name comes from the list of cameras and the position from the camera's own settings, so
  // this takes two requests.
  readHeld: async (ask: Ask) => {
    const { Cameras } = await ask<{ Cameras: { id: string; name: string }[] }>(urls.getCameraList);
    const settings = await ask<{ camera: { osdInfo: { position: number } } }>(
      `${urls.camera}?camera=${camera}`,
    );
    return [Cameras.find(({ id }) => id === camera)?.name ?? '', `${settings.camera.osdInfo.position}`];
  },
};

/**
 * Both edits post to the same path. The parameter tells their requests apart when the run chooses
 * an answer and waits for it.
 */
export const cameraEdits: readonly [Edit, ...Edit[]] = [
  {
    ...cameraPage,
    parameter: 'name',
    fill: async (form, { number }) => {
      const name = `Door "${number}"; <i>`;
      await form.locator('input.name').fill(name);
      return { kind: 'camera', id: camera, done: 'changed', fields: { name } };
    },
  },
  {
    ...cameraPage,
    parameter: 'position',
    fill: async (form) => {
      const choice = form.locator('.osdPosition');
      // Stays within 1 to 3 and differs from the value before: 1 becomes 2, and 3 becomes 1.
      const position = (Number(await choice.inputValue()) % 3) + 1;
      await choice.selectOption(`${position}`);
      return { kind: 'camera', id: camera, done: 'changed', fields: { position } };
    },
  },
];
