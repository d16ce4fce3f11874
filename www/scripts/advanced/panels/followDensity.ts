/** Calls back each time the window has come to a screen with more or fewer pixels for each of the page's. */
export function followDensity(onChange: () => void): void {
  // Nothing tells of it but a query for the present value.
  const present = matchMedia(`(resolution: ${devicePixelRatio}dppx)`);
  const follow = () => {
    followDensity(onChange);
    onChange();
  };
  present.addEventListener('change', follow, { once: true });
}
