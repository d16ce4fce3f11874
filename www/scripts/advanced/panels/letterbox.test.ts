/*
 * Checks that a picture's true height is judged by the camera's own size, here 704 x 288, while
 * its width stays as it is.
 */
import { expect, test } from 'vitest';
import { trueShape } from './letterbox';

test.each([
  { sent: 'half of its lines', picture: { width: 704, height: 288 }, height: 576 },
  { sent: 'the same made smaller', picture: { width: 352, height: 144 }, height: 288 },
  { sent: 'a picture that was stretched already', picture: { width: 352, height: 288 }, height: 288 },
])('of an analogue camera, $sent is $height high', ({ picture, height }) => {
  expect(trueShape(picture, { width: 704, height: 288 })).toEqual({ ...picture, height });
});
