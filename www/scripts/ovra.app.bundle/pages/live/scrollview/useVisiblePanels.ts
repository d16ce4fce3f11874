import { isEqual, noop } from 'es-toolkit';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ScrollViewRow } from './scrollViewRows';

/** Milliseconds for which the same rows must have been on the screen: others only fly past. */
const REST = 150;

const NONE: ReadonlySet<string> = new Set();

/**
 * Tells which cameras are near the screen, and which of them have come to rest there. Those play on until they are far
 * away. `follow` is for the reports of the list.
 *
 * @param onRest hears which panels are on the screen
 */
export function useVisiblePanels(
  rows: readonly ScrollViewRow[],
  onRest: (onScreen: readonly number[]) => void,
) {
  const [cameras, setCameras] = useState({ near: NONE, resting: NONE });
  const reported = useRef<{ near: readonly string[]; onScreen: readonly number[] }>(undefined);
  const stopWaiting = useRef(noop);
  useEffect(() => () => stopWaiting.current(), []);

  const panelsOf = (places: readonly number[]) => places.flatMap((place) => rows[place]?.source ?? []);
  const rest = useEffectEvent((onScreen: readonly number[]) => {
    setCameras(({ near }) => ({ near, resting: near }));
    onRest(panelsOf(onScreen).map(({ index }) => index));
  });

  const follow = (toLoad: readonly number[], onScreen: readonly number[]) => {
    const report = { near: panelsOf(toLoad).map(({ camera }) => camera.key), onScreen };
    if (isEqual(report, reported.current)) return;
    const isFirst = reported.current === undefined;
    reported.current = report;
    const near = new Set(report.near);
    setCameras(({ resting }) => ({ near, resting: new Set([...resting].filter((key) => near.has(key))) }));
    stopWaiting.current();
    if (isFirst) rest(onScreen);
    else stopWaiting.current = waitForRest(() => rest(onScreen));
  };
  return { ...cameras, follow };
}

/** The next frame has the last word: where drawing takes longer than the rest, the list may have been scrolled on. */
function waitForRest(callback: () => void): () => void {
  let frame = 0;
  const timer = setTimeout(() => {
    frame = requestAnimationFrame(callback);
  }, REST);
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}
