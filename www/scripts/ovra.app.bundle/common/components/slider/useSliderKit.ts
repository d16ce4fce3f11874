import { type ComponentProps, type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { percentOf, type SliderRange, snapToStep, valueAfterKey } from './sliderRange';

/** A place on the rail: the handle, or an end of the track. */
export type SliderPoint = {
  id: string;
  value: number;
  /** From 0, at the left, to 100. */
  percent: number;
};

/** What a piece of the slider puts on its element, so that the kit can follow a finger that comes down there. */
export type SliderBindings = ComponentProps<'div'>;

type SliderKitOptions = SliderRange & {
  /** Where the owner wants the handle to stand. */
  value: number;
  /** Called with every value that the handle passes. */
  onUpdate?: (value: number) => void;
  /** Called with the value at which a movement ends. */
  onChange?: (value: number) => void;
};

/** A finger that has the handle. */
type Grip = {
  pointerId: number;
  /** How far beside the centre of the handle it came down, in pixels. The handle keeps that distance. */
  offset: number;
  value: number;
  hasMoved: boolean;
};

type SliderState = {
  value: number;
  /** What the owner gave last. */
  given: number;
  /** What a finger has passed since it took the handle. */
  passed?: readonly number[];
};

/** An owner who takes a while gives back values that the finger has long left. The handle stays with the finger. */
const takeOver = (state: SliderState, given: number): SliderState => ({
  ...state,
  given,
  value: state.passed?.includes(given) ? state.value : given,
});

const pointAt = (range: SliderRange, id: string, value: number): SliderPoint => ({
  id,
  value,
  percent: percentOf(range, value),
});

/** Half the width of the handle that is seen, in pixels. What takes a finger is larger. */
const HANDLE_RADIUS = 10;

/** Turns fingers and keys into values of a range, and values into places on a rail. */
export function useSliderKit({ value: given, onUpdate, onChange, ...range }: SliderKitOptions) {
  const rail = useRef<HTMLDivElement>(null);
  const grip = useRef<Grip>(undefined);
  const [state, setState] = useState<SliderState>({ value: given, given });
  if (!Object.is(state.given, given)) setState(takeOver(state, given));

  const moveTo = (value: number) => {
    setState((old) => ({ ...old, value, passed: old.passed && [...old.passed, value] }));
    onUpdate?.(value);
  };

  const take = (event: PointerEvent, offset: number) => {
    event.stopPropagation(); // or the page below would be swiped along
    if (grip.current || event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    grip.current = { pointerId: event.pointerId, offset, value: state.value, hasMoved: false };
    setState((old) => ({ ...old, passed: [] }));
  };

  const follow = ({ pointerId, clientX }: PointerEvent, offset = grip.current?.offset ?? 0) => {
    if (!rail.current || grip.current?.pointerId !== pointerId) return;
    const { left, width } = rail.current.getBoundingClientRect();
    const value = snapToStep(
      range,
      range.min + ((clientX - offset - left) / width) * (range.max - range.min),
    );
    if (value === grip.current.value) return;
    grip.current = { pointerId, offset, value, hasMoved: true };
    moveTo(value);
  };

  const release = ({ pointerId }: PointerEvent) => {
    const released = grip.current;
    if (released?.pointerId !== pointerId) return;
    grip.current = undefined;
    setState((old) => ({ ...old, passed: undefined }));
    if (released.hasMoved) onChange?.(released.value);
  };

  const follower = {
    onPointerMove: (event: PointerEvent) => follow(event),
    onLostPointerCapture: release, // when the finger is lifted, and when the system takes it away
  };
  const railProps: SliderBindings = {
    ...follower,
    onPointerDown(event) {
      take(event, 0);
      follow(event);
    },
  };
  const handleProps: SliderBindings = {
    ...follower,
    onPointerDown(event) {
      const { left, width } = event.currentTarget.getBoundingClientRect();
      take(event, event.clientX - left - width / 2);
    },
    onPointerUp(event) {
      // A tap beside the visible handle was meant for the rail.
      const { hasMoved = true, offset = 0 } = grip.current ?? {};
      if (!hasMoved && Math.abs(offset) > HANDLE_RADIUS) follow(event, 0);
    },
  };

  return {
    handle: pointAt(range, 'handle', state.value),
    track: { source: pointAt(range, 'start', range.min), target: pointAt(range, 'handle', state.value) },
    isMoving: state.passed !== undefined,
    getRailProps: () => ({ ...railProps, ref: rail }),
    getTrackProps: () => railProps,
    getHandleProps: () => handleProps,
    onKeyDown(event: KeyboardEvent) {
      if (event.ctrlKey || event.altKey || event.metaKey) return;
      const value = valueAfterKey(range, state.value, event.key);
      if (value === undefined) return;
      event.preventDefault(); // the page does not scroll
      if (value === state.value) return;
      moveTo(value);
      onChange?.(value);
    },
  };
}
