/** What the renderer is measured against: the fewest lines that fetch, decode and draw the same streams. */
import { noteFrame, offerSeek } from './meter';

const query = new URLSearchParams(location.search);
/**
 * Paths are put straight after this, so the address has to end in a slash.
 */
const service = query.get('service') ?? '';
const panels = Number(query.get('panels'));
/**
 * The smallest square grid that holds all panels: 5 of them give a root of 2.24 and so 3 columns.
 */
const columns = Math.ceil(Math.sqrt(panels));

/** As large as the players are between the bars of their page. */
function addCanvas(): (picture: ImageBitmap | VideoFrame) => void {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
  canvas.style.cssText = `float: left; object-fit: contain; width: ${100 / columns}vw; height: calc((100vh - 96px) / ${columns})`;
  document.body.append(canvas);
  const context = canvas.getContext('2d', { alpha: false });
  // The function owns the picture it is given and closes it once drawn. A decoder has only a few
  // frames to hand out and would stall if they stayed open.
  return (picture) => {
    context?.drawImage(picture, 0, 0);
    picture.close();
    // The time given is the present one, so the meter counts the frame with a delay of about zero;
    // only the number of frames tells something here.
    noteFrame(Date.now());
  };
}

const fetchPicture = async (address: string) =>
  createImageBitmap(await (await fetch(address, { cache: 'no-store' })).blob());

function openSocket(camera: number, format: string, onMessage: (message: ArrayBuffer) => void): void {
  // Only the first "http" is replaced, which also makes "wss" of "https".
  const socket = new WebSocket(
    `${service.replace('http', 'ws')}video.web?s=20&camera=${camera}&format=${format}`,
  );
  socket.binaryType = 'arraybuffer';
  socket.onmessage = ({ data }) => onMessage(data);
}

const loops: Record<string, (camera: number, draw: ReturnType<typeof addCanvas>) => void> = {
  'websocket-jpeg': (camera, draw) =>
    openSocket(camera, 'jpeg', async (message) =>
      draw(await createImageBitmap(new Blob([new Uint8Array(message, 29)]))),
    ),

  'http-polling-jpeg': (camera, draw) =>
    setInterval(
      async () => draw(await fetchPicture(`${service}video.web?s=20&camera=${camera}&format=jpeg`)),
      1000 / 15,
    ),

  'websocket-h264': (camera, draw) => {
    const decoder = new VideoDecoder({ output: draw, error: reportError });
    decoder.configure({ codec: 'avc1.64001e', optimizeForLatency: true });
    // Counts the chunks, and marks the first one as the key frame that a decoder must have before
    // any delta.
    let timestamp = 0;
    openSocket(camera, 'h264', (data) =>
      decoder.decode(
        new EncodedVideoChunk({ type: timestamp === 0 ? 'key' : 'delta', timestamp: timestamp++, data }),
      ),
    );
  },
};

document.body.style.cssText = 'margin: 0; background: black';
const { key } = await (await fetch(`${service}resourcekey.web?output=json`)).json();
performance.mark('players mounted');
// With a start, one camera's recording is shown as stills: the first at the start, then one for
// each seek. Otherwise live streams run.
if (query.has('start')) {
  const range = `start=${query.get('start')}&end=${query.get('end')}`;
  const { search_id } = await (await fetch(`${service}search.web?s=20&camera=1&${range}&key=${key}`)).json();
  const draw = addCanvas();
  const address = `${service}video.web/search?s=20&search_id=${search_id}&camera=1&format=jpeg&time=`;
  offerSeek(async (time) => draw(await fetchPicture(address + time.toISOString())));
  draw(await fetchPicture(address + query.get('start')));
} else {
  // Cameras count from 1. For an unknown kind the optional call skips its arguments too, so no
  // canvas is added.
  for (let camera = 1; camera <= panels; camera++) loops[query.get('kind') ?? '']?.(camera, addCanvas());
}
