/** By which the benchmark watches and steers the page. */
export const probe: { onFrame?: (time: Date) => void; seek?: (time: Date) => void } = {};
