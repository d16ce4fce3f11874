// One of several widgets. Each brings its own copy of the library, and the next one takes the global name.
{
  const { KZWEB2 } = window;
  const place = document.currentScript.parentElement;
  const service = new KZWEB2.Service(place.dataset.service);

  /** Milliseconds until a list is asked for again that hasn't come. */
  const PAUSE = 2000;

  const say = (text) => {
    place.querySelector('p').textContent = text;
  };

  const findSystem = () =>
    service.getServers((_status, systems = []) => {
      const system = systems.find(({ name }) => name === place.ariaLabel);
      if (!system) setTimeout(findSystem, PAUSE);
      else if (system.loginRequired) askForLogin(system);
      else showCamera(system);
    });

  function askForLogin(system) {
    const form = document.createElement('form');
    const fields = ['Username', 'Password'].map((name) => {
      const field = Object.assign(document.createElement('input'), { required: true });
      if (name === 'Password') field.type = 'password';
      const label = document.createElement('label');
      label.append(`${name} `, field);
      return { label, field };
    });
    const button = Object.assign(document.createElement('button'), { textContent: 'Log in' });
    form.append(...fields.map(({ label }) => label), button);
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      button.disabled = true; // a second log-in would leave the first one open
      const follow = ({ success, errorText }) => {
        button.disabled = false;
        say(errorText);
        if (!success) return;
        form.remove();
        window.addEventListener('pagehide', () => system.logout());
        showCamera(system);
      };
      system.login(follow, ...fields.map(({ field }) => field.value));
    });
    place.append(form);
  }

  const showCamera = (system) =>
    system.getCameras((_status, [camera] = []) => {
      if (camera) KZWEB2.util.attachCamera(place, camera, 180, 320, 5);
      if (system.loginRequired) setTimeout(checkLogin, PAUSE, system, camera);
      else if (!camera) setTimeout(showCamera, PAUSE, system);
    });

  /** A web service that restarts forgets all log-ins. */
  const checkLogin = (system, camera) =>
    system.checkSession((_status, isValid) => {
      if (isValid === false) {
        place.querySelector('img')?.remove();
        askForLogin(system);
      } else if (camera) setTimeout(checkLogin, PAUSE, system, camera);
      else showCamera(system);
    });

  findSystem();
}
