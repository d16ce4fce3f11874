import type { DemoService } from '../../demo/DemoService';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Figure } from '../Figure';
import { storeSite } from '../storeSite';
import { compareCosts, readCost } from './compareCosts';
import { playAlone } from './playAlone';
import { viewOf } from './testRooms';

/** What the live page is measured against, each with streams of its own kind. */
const RIVALS = [
  { kind: 'websocket-jpeg', format: cameraFormats.jpeg, page: 'bare', name: 'the bare loop' },
  { kind: 'websocket-h264', format: cameraFormats.h264, page: 'players', name: "the renderer's page" },
];

/** What sixteen playing cameras show and cost on the live page, with all that lies over them. */
export async function measurePlaying(
  application: string,
  pages: string,
  demo: DemoService,
): Promise<Figure[]> {
  const stored = storeSite(demo.url, viewOf(16));
  const figures: Figure[] = [];
  for (const { kind, format, page, name } of RIVALS) {
    demo.limitFormats(format);
    const query = new URLSearchParams({ service: demo.url, panels: '16', kind });
    figures.push(
      ...(await compareCosts(`sixteen cameras on the live page, ${kind}, against ${name}`, {
        rival: () => playAlone(`${pages}video/${page}.html?${query}`, '', (tab) => readCost(tab)),
        own: () => playAlone(application, stored, (tab) => readCost(tab)),
      })),
    );
  }
  return figures;
}
