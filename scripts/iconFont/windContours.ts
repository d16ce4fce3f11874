import { createCanvas, Path2D } from '@napi-rs/canvas';

const tester = createCanvas(1, 1).getContext('2d');

/** How many points follow each letter of a path. */
const POINTS: Readonly<Record<string, number>> = { M: 1, L: 1, Q: 2, C: 3 };

/**
 * Turns the contours of an outline as fonts want them: areas clockwise, holes the other way round, by which alone
 * they are told apart. The contours must not cross, and the vertical axis points up.
 */
export function windContours(outline: string): string {
  const contours = outline.match(/M[^Z]+Z/g) ?? [];
  const turned = contours.map((contour) => {
    const [x = 0, y = 0] = pointsOf(contour)[0] ?? [];
    const around = contours.filter(
      (other) => other !== contour && tester.isPointInPath(new Path2D(other), x, y),
    );
    const isHole = around.length % 2 === 1;
    return isClockwise(contour) === isHole ? reverse(contour) : contour;
  });
  return turned.join('');
}

const pointsOf = (contour: string): number[][] =>
  (contour.match(/-?[\d.e-]+ -?[\d.e-]+/g) ?? []).map((point) => point.split(' ').map(Number));

function isClockwise(contour: string): boolean {
  const points = pointsOf(contour);
  const doubleArea = points.reduce((sum, [x = 0, y = 0], index) => {
    const [nextX = 0, nextY = 0] = points[(index + 1) % points.length] ?? [];
    return sum + x * nextY - nextX * y;
  }, 0);
  return doubleArea < 0;
}

function reverse(contour: string): string {
  const points = pointsOf(contour).reverse();
  const [first = 'M', ...others] = contour.match(/[MLQC]/g) ?? [];
  const letters = [first, ...others.reverse()];
  return `${letters.map((letter) => letter + points.splice(0, POINTS[letter]).flat().join(' ')).join('')}Z`;
}
