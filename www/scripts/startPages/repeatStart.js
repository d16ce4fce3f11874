// Most browsers never ask again for a module that has failed once. As long as there is no application to say so, the page
// loads itself anew, as soon as it is there to be loaded.
(function () {
  /** Milliseconds. */
  var PAUSE = 3000;
  var isWaiting = false;

  function hasStarted() {
    var container = document.getElementById('ovra-app');
    return Boolean(container && container.firstChild);
  }

  function waitForPage() {
    setTimeout(function () {
      fetch(window.location.href, { cache: 'no-store' }).then(function (reply) {
        if (reply.ok) window.location.reload();
        else waitForPage();
      }, waitForPage);
    }, PAUSE);
  }

  function repeatStart() {
    if (isWaiting || hasStarted()) return;
    isWaiting = true;
    waitForPage();
  }

  // Elements tell of their failures only on the way down.
  window.addEventListener(
    'error',
    function (event) {
      if (event.target && event.target.nodeName === 'SCRIPT') repeatStart();
    },
    true
  );
  window.addEventListener('vite:preloadError', repeatStart);
})();
