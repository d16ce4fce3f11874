/** How the style sheet wants the strip. Sizes are CSS pixels; the padding is above the first row and below the last one. */
export type Look = Record<'width' | 'height' | 'padding' | 'fontSize' | 'devicePixelRatio', number> &
  Record<'font' | 'row' | 'unsearched' | 'freeRun' | 'event' | 'scale' | 'fine', string>;

export function readLook(canvas: HTMLCanvasElement): Look {
  const style = getComputedStyle(canvas);
  const fontSize = Number.parseFloat(style.fontSize);
  const colour = (name: string) => style.getPropertyValue(`--timeline-${name}`);
  return {
    width: canvas.clientWidth,
    height: canvas.clientHeight,
    padding: Number.parseFloat(style.getPropertyValue('--padding')) * fontSize,
    fontSize,
    devicePixelRatio: window.devicePixelRatio,
    font: `${style.fontSize} ${style.fontFamily}`,
    row: colour('row'),
    unsearched: colour('unsearched'),
    freeRun: colour('free-run'),
    event: colour('event'),
    scale: colour('scale'),
    fine: colour('scale-fine'),
  };
}
