/** Gives the page `countFrames`: how many pictures its canvases and video elements have shown so far, whoever plays them. */
Object.assign(window, {
  countFrames: (() => {
    let drawn = 0;
    const { drawImage } = CanvasRenderingContext2D.prototype;
    Object.assign(CanvasRenderingContext2D.prototype, {
      drawImage(this: CanvasRenderingContext2D, ...picture: Parameters<typeof drawImage>) {
        drawn += 1;
        drawImage.apply(this, picture);
      },
    });
    return () =>
      [...document.querySelectorAll('video')]
        .map((video) => video.getVideoPlaybackQuality())
        .reduce((sum, quality) => sum + quality.totalVideoFrames - quality.droppedVideoFrames, drawn);
  })(),
});
