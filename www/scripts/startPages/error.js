// Shows the text that the address carries as `error`, under a general message.
(function () {
  /** Milliseconds. Whoever only passes through this page sees no error flash by. */
  var DELAY = 500;

  function readDescription() {
    var parameters = window.location.search.slice(1).split('&');
    var index, pieces;
    for (index = 0; index < parameters.length; index++) {
      pieces = parameters[index].split('=');
      if (pieces[0] === 'error') return decode(pieces[1] || '');
    }
    return '';
  }

  function decode(value) {
    try {
      return decodeURI(value);
    } catch (_malformed) {
      return value; // as in "100% full"
    }
  }

  function show() {
    var description = document.getElementById('errorDescription');
    description.textContent = readDescription();
    description.removeAttribute('hidden');
    document.getElementById('errorMessage').removeAttribute('hidden');
  }

  window.onload = function () {
    setTimeout(show, DELAY);
  };
})();
