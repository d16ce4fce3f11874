// Runs before anything else. Like all of this folder it is delivered as it stands, in words that any web view knows.
(function () {
  function hasLocalStorage() {
    try {
      window.localStorage.setItem('check', 'check');
      window.localStorage.removeItem('check');
      return true;
    } catch (_refusal) {
      return false;
    }
  }

  function isSupported() {
    // The last one is the youngest thing that the application needs: without it there would be only a white page.
    return Boolean(
      window.CanvasRenderingContext2D && window.addEventListener && window.Int16Array && [].toSorted
    );
  }

  function refuse(code) {
    if (window.stop) window.stop(); // else the application would start while the other page loads
    window.location.replace('compatibilityError.html?err=' + code);
  }

  if (!hasLocalStorage()) refuse(1);
  else if (!isSupported()) refuse(2);
})();
