/*
 * Takes the role and aria properties off the prototype of all elements, loads the module that
 * defines them, and checks that writing, reading and clearing a property does the same to its
 * attribute.
 */
import { expect, onTestFinished, test } from 'vitest';

test('where the browser lacks the properties for screen readers, they stand for the attributes all the same', async () => {
  const { prototype } = Element;
  const names = Object.keys(Object.getOwnPropertyDescriptors(prototype)).filter((name) =>
    /^(role|aria)/.test(name),
  );
  const natives = Object.fromEntries(
    names.map((name) => [name, Object.getOwnPropertyDescriptor(prototype, name)]),
  );
  onTestFinished(() => void Object.defineProperties(prototype, natives as PropertyDescriptorMap));
  for (const name of names) Reflect.deleteProperty(prototype, name);

  // The module defines the properties while it is evaluated, and only where role is missing, so it
  // must be loaded after the deletion.
  await import('./reflectAria');

  const element = document.createElement('div');
  Object.assign(element, { role: 'slider', ariaValueNow: '1', ariaLabel: 'Speed' });
  expect(element.outerHTML).toBe('<div role="slider" aria-valuenow="1" aria-label="Speed"></div>');
  element.ariaLabel = null;
  expect([element.ariaValueNow, element.ariaLabel, element.hasAttribute('aria-label')]).toEqual([
    '1',
    null,
    false,
  ]);
});
