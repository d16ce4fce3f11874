/**
 * Makes the page that of a phone, and gives it `takeShared`: the file that was shared since the last call, if any, and the
 * milliseconds from the tap before that to the share sheet.
 */
Object.assign(
  window,
  (() => {
    let tappedAt = 0;
    let waiting = 0;
    let file = new Blob();
    addEventListener(
      'click',
      () => {
        tappedAt = performance.now();
      },
      true,
    );
    return {
      phoneShell: {
        device: { platform: 'Android' },
        connection: { type: 'wifi' },
        files: {
          cacheDirectory: 'file:///cache/',
          applicationDirectory: 'file:///application/',
          async write(directory: string, name: string, content: Blob) {
            file = content;
            return directory + name;
          },
          readText: async () => undefined,
          remove: async () => true,
        },
        async share() {
          waiting = performance.now() - tappedAt;
        },
      },
      async takeShared() {
        if (waiting === 0) return undefined;
        const taken = waiting;
        waiting = 0;
        return { waiting: taken, text: await file.text() };
      },
    };
  })(),
);
