/** Gives the page `cameraDocuments`: the times at which the stored document of the cameras was made, written or not. */
Object.assign(window, {
  cameraDocuments: (() => {
    const times: number[] = [];
    const stringify: (value: unknown, ...rest: never[]) => string = JSON.stringify;
    Object.assign(JSON, {
      stringify(value: unknown, ...rest: never[]) {
        if (typeof value === 'object' && value !== null && 'archiveCameras' in value)
          times.push(performance.now());
        return stringify(value, ...rest);
      },
    });
    return times;
  })(),
});
