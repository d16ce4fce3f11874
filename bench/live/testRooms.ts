import { mapValues, range } from 'es-toolkit';
import { DemoService } from '../../demo/DemoService';
import { nameAndClock } from '../../demo/site/cameraSettings';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { type StoredView, serverKeyOf } from '../storeSite';

type TestCamera = { recorder: number; id: number };

/** Those of two recorders with sixteen each. */
const CAMERAS = [20, 120].flatMap((recorder) => range(1, 17).map((id): TestCamera => ({ recorder, id })));

/** Runs a measurement against two pages of sixteen cameras, which have a text on the screen and report motion. */
export async function withTestRooms<Result>(
  measure: (demo: DemoService) => Promise<Result>,
): Promise<Result> {
  const demo = await DemoService.start({ recorders: ['testRoom', 'testRoom'] });
  const prepare = async ({ recorder, id }: TestCamera) => {
    demo.setCameraStatus(recorder, id, { motion: true });
    const camera = { s: `${recorder}`, camera: `${id}` };
    const body = new URLSearchParams({ ...camera, ...mapValues(nameAndClock, String) });
    await fetch(demo.url + urls.camera, { method: 'POST', body });
    await fetch(`${demo.url}${urls.video}?${new URLSearchParams({ ...camera, format: 'jpeg' })}`); // the first one takes long
  };
  try {
    await Promise.all(CAMERAS.map(prepare));
    return await measure(demo);
  } finally {
    await demo.stop();
  }
}

/** A live page with some of these cameras, as many as its square layout has panels. */
export function viewOf(panels: number, first = 0): StoredView {
  const side = Math.sqrt(panels);
  const items = CAMERAS.slice(first, first + panels).map(({ recorder, id }, index) => ({
    index,
    serverKey: serverKeyOf(recorder),
    item: id,
    type: ViewSlotItemTypes.camera,
  }));
  return { name: `${side}x${side}`, size: panels, items };
}

/** How many streams are opened anew, while something happens, of cameras that are on the screen before and afterwards. */
export async function countReopened(demo: DemoService, happen: () => Promise<void>): Promise<number> {
  const findPlaying = () =>
    CAMERAS.filter(({ recorder, id }) => demo.openStreamsByCamera(recorder)[id]).map(toText);
  const before = findPlaying();
  demo.forgetRequests();
  await happen();
  const after = findPlaying();
  return demo.requests(urls.video).filter(({ query }) => {
    const { s, camera } = Object.fromEntries(query);
    const opened = toText({ recorder: Number(s), id: Number(camera) });
    return before.includes(opened) && after.includes(opened);
  }).length;
}

const toText = ({ recorder, id }: TestCamera) => `${recorder} ${id}`;
