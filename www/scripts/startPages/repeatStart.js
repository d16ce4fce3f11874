// Most browsers never ask again for a module that has failed once. As long as there is no application to say so, the page
// loads itself anew, as soon as it is there to be loaded. Where that doesn't help, it does so more and more rarely.
(function () {
  /** Milliseconds. */
  var PAUSE = 3000;
  var LONGEST_PAUSE = 60000;
  /** It outlives the page's next start. The application keeps its own notes there. */
  var state = history.state || {};
  var pause = state.pause || PAUSE;
  var isWaiting = false;

  function hasStarted() {
    var container = document.getElementById('ovra-app');
    return Boolean(container && container.firstChild);
  }

  function startAnew() {
    if (hasStarted()) return; // what was missing has come after all, and the user may be typing
    state.pause = Math.min(2 * pause, LONGEST_PAUSE);
    history.replaceState(state, '');
    window.location.reload();
  }

  function waitForPage() {
    setTimeout(function () {
      fetch(window.location.href, { cache: 'no-store' }).then(function (reply) {
        if (reply.ok) startAnew();
        else waitForPage();
      }, waitForPage);
    }, pause);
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
