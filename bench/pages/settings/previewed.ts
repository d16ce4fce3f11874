/**
 * Gives the page `takePreviewed`, which tells in how many frames the page of a camera has shown a picture of it since the
 * last call, the next frame included.
 */
Object.assign(window, {
  takePreviewed: (() => {
    let frames = 0;
    const look = () => {
      const picture = document.querySelector('[data-page="camera-details"] :is(canvas, video)[data-shown]');
      const isEmpty =
        picture instanceof HTMLVideoElement && picture.readyState < HTMLMediaElement.HAVE_CURRENT_DATA;
      if (picture && !isEmpty) frames += 1;
      requestAnimationFrame(look);
    };
    look();
    return async () => {
      await new Promise(requestAnimationFrame);
      const taken = frames;
      frames = 0;
      return taken;
    };
  })(),
});
