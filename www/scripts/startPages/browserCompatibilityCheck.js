// Runs before anything else. Like all of this folder it is delivered as it stands, in words that any web view knows.
(function () {
  function hasLocalStorage() {
    var storage;
    try {
      storage = window.localStorage; // reading it fails where the user has forbidden storage
      storage.setItem('check', 'check');
      storage.removeItem('check');
      return true;
    } catch (_refusal) {
      return Boolean(storage && storage.length); // full, but the application can still read it and make room
    }
  }

  function isSupported() {
    return Boolean(window.CanvasRenderingContext2D && window.addEventListener && window.Int16Array);
  }

  function refuse(code) {
    if (window.stop) window.stop(); // else the application would start while the other page loads
    window.location.replace('compatibilityError.html?err=' + code);
  }

  if (!hasLocalStorage()) refuse(1);
  else if (!isSupported()) refuse(2);
})();
