/*
 * Makes an act of a fox on a route, built from bars and blocks. The metres it has gone, not the
 * seconds, set the swing of its legs, so they come to rest when the route pauses.
 */
import { bar, block, type Solid } from '../space/solids';
import { thing } from '../space/things';
import type { Act } from './Act';
import { Route, type Stops } from './Route';

const COAT = '#b5693a';

/** A fox that faces along z. */
function body(stride: number): Solid[] {
  // The foot swings up to 9 cm forward and back while the top of the leg stays in place. A full
  // swing takes 2π / 9, about 0.7 m of way.
  const leg = (x: number, z: number, phase: number) =>
    bar('#4a3226', [x, 0, z + Math.sin(stride * 9 + phase) * 0.09], [x, 0.3, z], 0.05);
  // Legs diagonally opposite share a phase, and 3 is nearly half a turn (π), so one pair swings
  // forward while the other swings back.
  return [
    leg(0.07, 0.2, 0),
    leg(-0.07, 0.2, 3),
    leg(0.07, -0.2, 3),
    leg(-0.07, -0.2, 0),
    block(COAT, [0, 0.28, 0], [0.2, 0.2, 0.6], { top: [0.8, 0.95] }),
    bar(COAT, [0, 0.38, -0.3], [0, 0.3, -0.72], 0.09, 0.12),
    block('#e9dfd3', [0, 0.28, -0.78], [0.08, 0.09, 0.14]),
    block(COAT, [0, 0.42, 0.38], [0.16, 0.15, 0.18], { top: [0.9, 0.9] }),
    block('#e9dfd3', [0, 0.43, 0.53], [0.07, 0.07, 0.13]),
    block(COAT, [0.05, 0.57, 0.36], [0.04, 0.08, 0.03], { top: [0.3, 1] }),
    block(COAT, [-0.05, 0.57, 0.36], [0.04, 0.08, 0.03], { top: [0.3, 1] }),
  ];
}

/** A fox that trots along a route and listens in its pauses. */
export function fox(...stops: Stops): Act {
  const route = new Route(stops, 1.6);
  return {
    lasts: route.lasts,
    show(seconds) {
      // 0.6 is the length of the trunk in metres, so its two ends follow the route.
      const { at, turn, metres } = route.poseAt(seconds, 0.6);
      return [thing(body(metres), at, turn)];
    },
  };
}
