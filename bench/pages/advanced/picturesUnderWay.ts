/**
 * Counts the pictures that the page has asked for and neither got nor given up: `picturesUnderWay` has the most of them at once,
 * for one camera and for all. The web service would hear late of those that were given up.
 */
export const picturesUnderWay = { forCamera: 0, forAll: 0, count: 0 };
const asked = new Set<{ camera: string }>();

function begin(camera: string): () => void {
  const request = { camera };
  asked.add(request);
  picturesUnderWay.count += 1;
  picturesUnderWay.forAll = Math.max(picturesUnderWay.forAll, asked.size);
  const ofCamera = [...asked].filter((other) => other.camera === camera).length;
  picturesUnderWay.forCamera = Math.max(picturesUnderWay.forCamera, ofCamera);
  return () => asked.delete(request);
}

const { fetch: ask } = window;

window.fetch = async (input, init) => {
  const address = String(input);
  const camera = address.match(/[?;&]camera=(\w+)/)?.[1];
  if (!camera || !/video\.web|action=frame/.test(address)) return ask(input, init);
  const end = begin(camera);
  init?.signal?.addEventListener('abort', end);
  try {
    const response = await ask(input, init);
    const read = response.blob.bind(response);
    response.blob = () => read().finally(end);
    if (response.status !== 200) end();
    return response;
  } catch (error) {
    end();
    throw error;
  }
};

Object.assign(window, { picturesUnderWay });
