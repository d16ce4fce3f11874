import type { SearchSourceRange } from '../Source';
import { type Kind, LIVE_KINDS, RECORDED_KINDS } from './sources';

/** What the page's address asks for. */
export type Options = {
  service: string;
  panels: number;
  /** Without one, every kind is a candidate, the best first. */
  kind: Kind | undefined;
  /** Without one, the video is live. */
  range: SearchSourceRange | undefined;
};

const MOST_PANELS = 64;

export function readOptions(query: URLSearchParams): Options {
  const start = new Date(query.get('start') ?? '');
  const end = new Date(query.get('end') ?? '');
  const range = start < end ? { start, end } : undefined;
  return {
    service: query.get('service') ?? import.meta.env.VITE_DEMO_URL ?? location.origin,
    panels: Math.min(MOST_PANELS, Math.max(1, Number.parseInt(query.get('panels') ?? '', 10) || 4)),
    kind: (range ? RECORDED_KINDS : LIVE_KINDS).find((kind) => kind === query.get('kind')),
    range,
  };
}
