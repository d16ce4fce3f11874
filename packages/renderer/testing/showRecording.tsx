/*
 * Renders one or two players in a group under StrictMode, and returns what a test needs to steer
 * and observe them. The group's handle carries out seeks and steps, its time updates collect in
 * `times`, and `change` stores new props before it draws again.
 */
import { createRef, StrictMode } from 'react';
import { PlayerGroup, type PlayerGroupHandle, type PlayerGroupProps, type Source } from '../index';
import { render } from './testRoom';
import { Renderer, Viewer } from './Viewer';

type Lists = readonly (readonly Source[] | undefined)[];

/** Mounts a recorded group with a player for each of two lists at most. */
export function showRecording(initial: PlayerGroupProps & { lists: Lists }) {
  const viewers = [new Viewer(), new Viewer()] as const;
  const handle = createRef<PlayerGroupHandle>();
  const times: number[] = [];
  let props = initial;
  // The default is read at every call, so a bare `draw()` uses what `change` stored last. An
  // `onTimeUpdate` among the props replaces the one below, and `times` then gets nothing.
  const draw = ({ lists, ...group } = props) => (
    <StrictMode>
      <Renderer>
        <PlayerGroup ref={handle} onTimeUpdate={(time) => times.push(time.getTime())} {...group}>
          {viewers[0].panel(lists[0])}
          {lists.length > 1 && viewers[1].panel(lists[1])}
        </PlayerGroup>
      </Renderer>
    </StrictMode>
  );
  const { redraw, unmount } = render(draw());
  return {
    viewers,
    viewer: viewers[0],
    /** Every playback time that was reported. */
    times,
    // NaN until the first time is reported, so a comparison made too early fails.
    time: () => times.at(-1) ?? Number.NaN,
    seek: (time: number) => handle.current?.seekToTime(new Date(time)),
    step: (direction: 1 | -1) =>
      direction > 0 ? handle.current?.stepForward() : handle.current?.stepBackward(),
    change(change: Partial<typeof props>) {
      props = { ...props, ...change };
      redraw(draw());
    },
    unmount,
  };
}
