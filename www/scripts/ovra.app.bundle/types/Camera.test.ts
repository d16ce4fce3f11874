/*
 * Exercises the cache behind toCamera with real api-v2 objects.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { toCamera } from './Camera';

// The objects are renamed in place, so the cache still finds its entry by source, and only the
// comparison of texts makes toCamera replace it.
test('a camera is the very same record until it or its recorder gets another name', () => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1');
  const source = new KZWEB2.Camera(server, 5, 0, 'Door');
  const first = toCamera(source);
  expect(toCamera(source)).toBe(first);
  server.name = 'North Gate';
  expect(toCamera(source)).toMatchObject({ name: 'Door', server: 'North Gate' });
  source.name = 'Back Door';
  expect(toCamera(source)).toMatchObject({ name: 'Back Door', server: 'North Gate' });
});
