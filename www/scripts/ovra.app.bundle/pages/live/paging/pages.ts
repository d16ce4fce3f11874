type Keyed = { key: string };

/** How many pages it takes to show every camera, at least one. */
export const countPages = (cameraCount: number, panelCount: number): number =>
  Math.max(1, Math.ceil(cameraCount / Math.max(1, panelCount)));

/** The page, counted from 1, on which a camera stands, if it is listed: a fraction more where another one begins that page. */
export function findPage(
  key: string | undefined,
  cameras: readonly Keyed[],
  panelCount: number,
): number | undefined {
  const index = cameras.findIndex((camera) => camera.key === key);
  return index < 0 ? undefined : index / Math.max(1, panelCount) + 1;
}

/** The next page or the one before. The last one is followed by the first, which may be another than 1. */
export function turnPage(page: number, pageCount: number, isForward: boolean, first = 1): number {
  const present = Math.min(Math.floor(page), pageCount);
  if (isForward) return present < pageCount ? present + 1 : first;
  if (!Number.isInteger(page)) return present; // or the cameras at its begin would be passed over
  return present > first ? present - 1 : pageCount;
}

/** The cameras of a page. */
export const getPage = <Camera>(cameras: readonly Camera[], page: number, panelCount: number): Camera[] =>
  cameras.slice((page - 1) * panelCount, page * panelCount);
