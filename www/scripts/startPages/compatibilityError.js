// Says why the application can't run: at once in English, and in the user's language if the web service has it.
(function () {
  var message =
    parseInt(window.location.search.split('=')[1], 10) === 1
      ? 'Unfortunately this application requires local storage.'
      : 'Unfortunately this application does not support your browser.';

  // The mobile client lies in a folder of the web service, and the browser client beside its other pages.
  var service = /&beside$/.test(window.location.search) ? './' : '../';

  /** @param messages pairs of `key` and `value`: an English text and its translation */
  function showTexts(messages) {
    function translate(text) {
      var index;
      for (index = 0; index < messages.length; index++) {
        if (messages[index].key === text) return messages[index].value || text;
      }
      return text;
    }
    document.title = translate('Browser Error');
    document.getElementById('heading').textContent = translate('Browser Error');
    document.getElementById('message').textContent = translate(message);
    document.getElementById('exit').textContent = translate('Exit');
  }

  function requestCatalogue() {
    var request = new XMLHttpRequest();
    request.open('GET', service + 'resource.web?resource=mobile&output=json');
    request.onload = function () {
      var catalogue;
      try {
        catalogue = JSON.parse(request.responseText);
        if (catalogue.lang === 'en_US') return;
        showTexts(catalogue.messages);
        document.documentElement.lang = catalogue.lang.replace('_', '-');
      } catch (_unreadable) {
        // There is no catalogue for English, and none on a phone: the texts stay as they are.
      }
    };
    request.send();
  }

  showTexts([]);
  document.getElementById('exit').onclick = function () {
    // On a phone no web service lies above this page.
    if (window.phoneShell && window.phoneShell.exit) window.phoneShell.exit();
    else window.location.href = service;
  };
  requestCatalogue();
})();
