/** Lets only a real finger, mouse or key count as a touch of the page: Playwright also leaves one whenever it looks. */
{
  let hasBeenActive = false;
  const touch = () => {
    hasBeenActive = true;
  };
  for (const kind of ['pointerdown', 'keydown']) addEventListener(kind, touch, true);
  Object.defineProperty(navigator, 'userActivation', {
    get: () => ({ hasBeenActive, isActive: hasBeenActive }),
  });
}
