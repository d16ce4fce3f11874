/** Draws the tile of which slanting lines are made. They go on from tile to tile. @param size in pixels of the screen */
export function drawHatchingTile(colour: string, size: number): HTMLCanvasElement {
  const tile = document.createElement('canvas');
  tile.width = tile.height = size;
  const context = tile.getContext('2d');
  if (!context) return tile;
  context.strokeStyle = colour;
  context.lineWidth = size / 5;
  for (const left of [-size, 0, size]) {
    context.moveTo(left - size, 2 * size);
    context.lineTo(left + 2 * size, -size);
  }
  context.stroke();
  return tile;
}
