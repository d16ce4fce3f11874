/** One player of the renderer, with nothing around it. The benchmark calls what is put on `window`. */
import { createRoot } from 'react-dom/client';
import {
  PLAYBACK_ENGINES,
  Player,
  PlayerGroup,
  RendererContextWrapper,
} from '../../../packages/renderer/index';
import { liveSource } from '../../../packages/renderer/page/sources';

const host = new URLSearchParams(location.search).get('service') ?? '';

document.body.style.cssText = 'margin: 0; height: 100vh; background: black';
const root = createRoot(document.body.appendChild(document.createElement('main')));

/** Plays a camera of the test room, and gives the time at which it has begun. */
function play(camera: number): number {
  const source = liveSource('websocket-h264', {
    host,
    session: '20',
    id: camera,
    fps: 15,
    width: 640,
    height: 360,
  });
  const begunAt = performance.now();
  root.render(
    <RendererContextWrapper playbackEngines={PLAYBACK_ENGINES} onSelectSource={([best]) => best}>
      <PlayerGroup speed={1}>
        <div style={{ width: '100vw', height: '100vh' }}>
          <Player>{[source]}</Player>
        </div>
      </PlayerGroup>
    </RendererContextWrapper>,
  );
  return begunAt;
}

Object.assign(window, { play, stop: () => root.render(null) });
