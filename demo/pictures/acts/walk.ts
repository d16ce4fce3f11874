import { type Dice, pick } from '../dice';
import { type Outfit, person } from '../props/person';
import { middle, minus } from '../space/points';
import type { Face } from '../space/solids';
import { thing } from '../space/things';
import type { Act } from './Act';
import { Route, type Stops } from './Route';

const SKIN = ['#c79a80', '#b58a72', '#8a6250', '#6b4a3a', '#d3a98e'] as const;
const HAIR = ['#2b211c', '#4a3324', '#6e5a44', '#1d1d21', '#8c8680'] as const;
const TROUSERS = ['#2a3039', '#3a3f49', '#33302e', '#45505c'] as const;
const SHIRTS = ['#4f627c', '#7c3f3a', '#c9cbc6', '#4f6b58', '#6b5a78', '#b98a4a'] as const;
const HELMETS = ['#e3bd33', '#e9e9e4', '#3f7fb0'] as const;

/** Who passes: each passage brings somebody else, in clothes that fit. */
export function outfitOf(who: 'worker' | 'visitor' | 'guard', dice: Dice): Outfit {
  const [skin, hair, legs] = [pick(dice, 1, SKIN), pick(dice, 2, HAIR), pick(dice, 3, TROUSERS)];
  if (who === 'guard') return { skin, hair, legs: '#20242c', top: '#27303e', helmet: '#20242c' };
  if (who === 'visitor') return { skin, hair, legs, top: pick(dice, 4, SHIRTS) };
  const vest = pick(dice, 5, ['#e8792b', '#c9d436']);
  return { skin, hair, legs, top: '#3a4654', vest, helmet: pick(dice, 6, HELMETS) };
}

type WalkOptions = {
  readonly who: Parameters<typeof outfitOf>[0];
  /** Metres a second. */
  readonly speed?: number;
  readonly carries?: boolean;
  /** Opens by itself when somebody comes near. */
  readonly doorway?: Face;
};

/** Metres from a doorway at which its door begins to open. */
const NEAR = 2.3;

/** Somebody who walks along a route and stands still in its pauses. */
export function walk({ who, speed = 1.35, carries, doorway }: WalkOptions, ...stops: Stops): Act {
  const route = new Route(stops, speed);
  return {
    lasts: route.lasts,
    show(seconds, dice) {
      const { at, turn, metres } = route.poseAt(seconds, 0.4);
      const isStanding = route.metresAt(seconds + 0.2) - metres < 0.05;
      const body = person(outfitOf(who, dice), isStanding ? 'standing' : metres, carries);
      return [thing(body, at, turn, { doorway })];
    },
    fixture(seconds) {
      if (!doorway) return 0;
      const [x, , z] = minus(route.poseAt(seconds, 0.4).at, middle(doorway.points));
      return Math.max(0, Math.min(1, NEAR - Math.hypot(x, z)));
    },
  };
}
