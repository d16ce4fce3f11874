/** What a digital-PTZ view shows of its source camera, in pixels of that camera's own picture. */
export class DigitalPtzRectangle {
  constructor(
    readonly x = 0,
    readonly y = 0,
    readonly width = 0,
    readonly height = 0,
  ) {}
}
