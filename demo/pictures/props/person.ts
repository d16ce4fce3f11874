/*
 * Builds a person from bars and blocks around the origin, with the feet near height 0. The stride
 * becomes one swing, which drives the legs, the arms and a slight sinking of the body, so the
 * limbs stay in step without any stored state.
 */
import { bar, block, type Solid } from '../space/solids';

export type Outfit = {
  readonly top: string;
  readonly legs: string;
  readonly skin: string;
  /**
   * Not drawn when there is a helmet, which takes its place.
   */
  readonly hair: string;
  /** Of a safety vest. */
  readonly vest?: string;
  readonly helmet?: string;
};

const STRIPE = '#d9dcd2';
const SHOES = '#22242a';

/**
 * Someone who faces along z. `stride` counts the metres walked: it moves legs and arms; `carries` lifts the
 * hands to hold something.
 */
export function person(outfit: Outfit, stride: number | 'standing', carries = false): Solid[] {
  // A full swing takes 2π / 4.2, about 1.5 metres, which is two steps. Standing keeps 0.03, so the
  // feet are slightly apart.
  const swing = stride === 'standing' ? 0.03 : Math.sin(stride * 4.2) * 0.3;
  const bob = Math.abs(swing) * -0.08;
  const { top, legs, skin, hair, vest, helmet } = outfit;
  const leg = (x: number, forward: number) => {
    // Lifts just the foot in front: at a swing of 0.3 it rises by 0.3 * 0.12 = 0.036.
    const lift = Math.max(0, forward) * 0.12;
    return [
      bar(legs, [x, 0.08 + lift, forward], [x, 0.9 + bob, 0], 0.14, 0.16),
      block(SHOES, [x, lift, forward + 0.04], [0.13, 0.09, 0.28]),
    ];
  };
  // Gets the opposite swing to the leg on its side. Carrying arms ignore both swing and bob.
  const arm = (x: number, forward: number) =>
    carries
      ? [bar(top, [x, 1.1, 0.32], [x, 1.38, 0], 0.1), block(skin, [x * 0.9, 1.06, 0.36], [0.08, 0.09, 0.1])]
      : [
          bar(top, [x * 1.12, 0.92 + bob, forward * 0.8], [x, 1.42 + bob, 0], 0.1),
          block(skin, [x * 1.13, 0.82 + bob, forward * 0.85], [0.08, 0.1, 0.09]),
        ];
  const body = 0.88 + bob;
  return [
    ...leg(0.1, swing),
    ...leg(-0.1, -swing),
    block(vest ?? top, [0, body, 0], [0.36, 0.58, 0.22], { top: [1.14, 0.95] }),
    ...(vest ? [block(STRIPE, [0, body + 0.2, 0], [0.39, 0.05, 0.235])] : []),
    ...arm(0.26, -swing),
    ...arm(-0.26, swing),
    block(skin, [0, body + 0.58, 0.01], [0.11, 0.07, 0.11]),
    block(skin, [0, body + 0.64, 0.02], [0.17, 0.2, 0.19]),
    helmet
      ? block(helmet, [0, body + 0.79, 0.02], [0.24, 0.13, 0.29], { top: [0.65, 0.65] })
      : block(hair, [0, body + 0.78, -0.005], [0.2, 0.11, 0.22], { top: [0.8, 0.8] }),
  ];
}
