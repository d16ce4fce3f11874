/**
 * The test room's live H.264 in a grid that is the same for both players. Nothing here looks at the pictures: the
 * benchmark reads them from the screen, and calls what is put on `window`.
 */
import { createRoot } from 'react-dom/client';
import { CLIP_FRAMES } from '../../../demo/clips/clips';
import { FrameReader } from '../../../packages/renderer/frameHead';
import {
  PLAYBACK_ENGINES,
  Player,
  PlayerGroup,
  RendererContextWrapper,
} from '../../../packages/renderer/index';
import { liveSource } from '../../../packages/renderer/page/sources';
import type { Place, SentFrame } from '../../video/Sighting';
import { playInJMuxer } from './playInJMuxer';

const query = new URLSearchParams(location.search);
const host = query.get('service') ?? '';
const panels = Number(query.get('panels'));
const fps = Number(query.get('fps'));
const sources = Array.from({ length: panels }, (_, slot) =>
  liveSource('websocket-h264', { host, session: '20', id: slot + 1, fps, width: 640, height: 360 }),
);

const columns = Math.ceil(Math.sqrt(panels));
const width = Math.floor(innerWidth / columns);
const height = Math.ceil((width * 9) / 16);
const corners = sources.map((_, slot) => ({
  left: (slot % columns) * width,
  top: Math.floor(slot / columns) * height,
}));

/** For each camera, what has come over its sockets. Each socket's clip begins with the number 0. */
const sent = sources.map((): SentFrame[] => []);
const reader = new FrameReader();
window.WebSocket = class extends WebSocket {
  constructor(url: string | URL) {
    super(url);
    const frames = sent[Number(new URL(url).searchParams.get('camera')) - 1];
    let count = 0;
    this.addEventListener('message', ({ data }) =>
      frames?.push({ number: count++ % CLIP_FRAMES, time: reader.readH264(data).time.getTime() }),
    );
  }
};

const Grid = ({ player }: { player: string }) =>
  sources.map((source, slot) => (
    <div key={source.src} style={{ position: 'absolute', ...corners[slot], width, height }}>
      {player === 'jmuxer' ? (
        <video
          muted
          autoPlay
          style={{ width, height }}
          ref={(video) => playInJMuxer(video, source.src, fps)}
        />
      ) : (
        <Player resolutionMultiplier={2} onFrame={() => undefined}>
          {[source]}
        </Player>
      )}
    </div>
  ));

document.body.style.cssText = 'margin: 0; background: black; overflow: hidden';
const root = createRoot(document.body.appendChild(document.createElement('main')));

/** Gives the time at which it has begun. */
function play(player: string): number {
  const begunAt = Date.now();
  root.render(
    <RendererContextWrapper playbackEngines={PLAYBACK_ENGINES} onSelectSource={([best]) => best}>
      <PlayerGroup speed={1}>
        <Grid player={player} />
      </PlayerGroup>
    </RendererContextWrapper>,
  );
  return begunAt;
}

/** The window has no frame, and its bars are above the page. */
const listPlaces = (): Place[] =>
  corners.map(({ left, top }) => ({
    left: screenX + left,
    top: screenY + outerHeight - innerHeight + top,
    width,
    height,
  }));

Object.assign(window, { play, listPlaces, listSentFrames: () => sent });
