type Size = { width: number; height: number };

/** The largest picture of 4 to 3 that leaves half of the page's height to what the event tells. */
export function getEventImageSize(page: Size): Size {
  const height = Math.min((page.width * 3) / 4, page.height / 2);
  return { width: (height * 4) / 3, height };
}
