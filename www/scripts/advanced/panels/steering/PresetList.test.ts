import { expect, onTestFinished, test, vi } from 'vitest';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Camera } from '../../../api-v2/video/Camera';
import { PtzPreset } from '../../../api-v2/video/PtzPreset';
import { addSystem } from '../../address/testing/addSystem';
import { PresetList } from './PresetList';

test('the presets of a camera stand there at once, and then as somebody else has changed them', async () => {
  const [camera] = addSystem('1', { cameras: [1] }).cameras as [Camera];
  const answers: (() => void)[] = [];
  const presets = [new PtzPreset('1', 'Gate')];
  vi.spyOn(camera, 'getPtzPresets').mockImplementation((callback) => {
    answers.push(() => callback(new ResponseStatus(true), camera, [...presets]));
  });
  const list = new PresetList();
  document.body.append(list.element);
  onTestFinished(() => list.element.remove());
  const names = () => [...list.element.querySelectorAll('.presetName')].map(({ textContent }) => textContent);
  void list.show({ panel: 0, camera });
  answers.shift()?.();
  await expect.poll(names).toEqual(['Gate']);

  void list.show(undefined);
  presets.splice(0, 1, new PtzPreset('1', 'Main Gate'), new PtzPreset('2', 'Yard'));
  void list.show({ panel: 0, camera });
  expect(names()).toEqual(['Gate']);
  answers.shift()?.();
  await expect.poll(names).toEqual(['Main Gate', 'Yard']);
});
