/** Gives the page `writes`: the keys under which it has written to local storage so far. */
Object.assign(window, {
  writes: (() => {
    const writes: string[] = [];
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (this === localStorage) writes.push(key);
      setItem.call(this, key, value);
    };
    return writes;
  })(),
});
