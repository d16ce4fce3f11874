const find = (id) => document.getElementById(id);

/** Stands where the viewer would be. */
const message = find('message');
const say = (text) => {
  message.textContent = text;
};

const service = new KZWEB2.Service(serviceAddress);
kzweb.setXSS(serviceAddress);

/** What the viewer is to show. It reads this from its own frame. */
const wanted = { server: '', camera: '', time: undefined };
window.wanted = wanted;

let recorders = [];
let cameras = [];
let frame;

/** Milliseconds until a list is asked for again that hasn't come. The library tells of an answer, and never of silence. */
const PATIENCE = 8000;

/** Asks for a list until it is there, and then takes it once. */
function insist(ask, take, isWanted = () => true) {
  let isAnswered = false;
  const attempt = () => {
    if (isAnswered || !isWanted()) return;
    setTimeout(attempt, PATIENCE);
    ask((list) => {
      if (isAnswered || list === -1 || !isWanted()) return;
      isAnswered = true;
      take(list);
    });
  };
  attempt();
}

// Recorders that need no log-in want the web service's key in its place.
insist(
  (answer) =>
    service.getResourceKey((status, key) => {
      if (status.success) kzweb.key = key;
      kzweb.getServers(answer);
    }),
  (list) => {
    recorders = list;
    find('system').replaceChildren(...list.map(({ name, sID }) => new Option(name, sID)));
    chooseSystem();
  },
);

find('system').addEventListener('change', chooseSystem);

function chooseSystem() {
  closeViewer();
  const recorder = recorders.find(({ sID }) => sID === find('system').value);
  if (!recorder) return;
  find('loginHint').textContent = recorder.login
    ? 'This system wants a log-in.'
    : 'Without a log-in you can watch. Log in to turn cameras and to switch triggers.';
  find('login').hidden = false;
  if (recorder.login) showLists([], [], []);
  else open(recorder.sID);
}

find('login').addEventListener('submit', (event) => {
  event.preventDefault();
  const { username, password } = event.target.elements;
  const button = event.submitter;
  const id = find('system').value;
  button.disabled = true; // a second log-in would leave the first one open
  service.getServers((_status, servers = []) => {
    const server = servers.find((listed) => listed.id === id);
    const refuse = (reason) => {
      button.disabled = false;
      find('loginHint').textContent = reason;
    };
    if (!server) return refuse('The system could not be found.');
    const follow = (status) => {
      if (!status.success) return refuse(status.errorText);
      button.disabled = false;
      if (find('system').value !== id) return server.logout(() => {});
      password.value = '';
      find('login').hidden = true;
      closeViewer();
      open(server.sessionId);
    };
    server.login(follow, username.value, password.value);
  });
});

/** Lists what a system has, and shows its first camera. */
function open(session) {
  wanted.server = session;
  say('Asking for the cameras.');
  const isWanted = () => wanted.server === session;
  const insistOn = (name, take) => insist((answer) => kzweb[name](session, answer), take, isWanted);
  insistOn('getList', (listed) => {
    showLists(listed, [], []);
    const [first] = cameras;
    if (first) show(first.id);
    insistOn('getViews', (views) => {
      showViews(views);
      insistOn('getTriggers', showTriggers); // one after the other, since the library makes one call at a time
    });
  });
}

function showLists(listed, views, triggers) {
  cameras = listed.filter(({ disabled }) => !disabled);
  showViews(views);
  showTriggers(triggers);
}

function showViews(views) {
  const all = new Option('All cameras', '');
  find('view').replaceChildren(all, ...views.map(({ name }, index) => new Option(name, index)));
  find('view').onchange = () => showCameras(views[find('view').value]);
  showCameras();
}

function showTriggers(triggers) {
  find('triggers').replaceChildren(
    ...triggers.map((trigger) => createRow(trigger.name, () => trigger.toggle(1))),
  );
}

/** The cameras of a view, or all of them. */
function showCameras(view) {
  const shown = view?.cameras.map((panel) => panel?.camera);
  const rows = cameras
    .filter(({ id }) => !shown || shown.includes(`${id}`))
    .map(({ id, name }) => {
      const row = createRow(name, () => show(id));
      row.firstChild.dataset.camera = id;
      return row;
    });
  find('cameras').replaceChildren(...rows);
  markCamera();
}

function createRow(name, act) {
  const row = document.createElement('li');
  const button = document.createElement('button');
  button.textContent = name;
  button.addEventListener('click', act);
  row.append(button);
  return row;
}

function markCamera() {
  for (const button of find('cameras').querySelectorAll('button')) {
    button.setAttribute('aria-current', button.dataset.camera === wanted.camera);
  }
}

/** Starts the viewer, with a time for recorded video. */
function show(camera, time) {
  wanted.camera = `${camera}`;
  wanted.time = time;
  markCamera();
  find('preset').replaceChildren();
  if (frame) {
    frame.contentWindow.showWanted?.(); // one that is still loading will ask by itself
    return;
  }
  frame = document.createElement('iframe');
  frame.title = 'Camera viewer';
  frame.src = `viewer.html${location.search}`;
  find('viewer').replaceChildren(frame);
}

function closeViewer() {
  const viewer = frame?.contentWindow;
  const logsOutItself = viewer?.unloadViewer && viewer.s_I;
  if (wanted.server && !logsOutItself) kzweb.logoutServer(wanted.server);
  frame?.remove();
  frame = undefined;
  wanted.server = '';
  wanted.camera = '';
  find('preset').replaceChildren();
  find('viewer').replaceChildren(message);
  say('Choose a system and a camera.');
}

find('playback').addEventListener('submit', (event) => {
  event.preventDefault();
  if (wanted.camera) show(wanted.camera, kzweb.Date2IETF(new Date(find('time').value)));
});
find('live').addEventListener('click', () => wanted.camera && show(wanted.camera));

// The viewer fills the presets in; their first entry is the choice's name.
find('preset').addEventListener('change', ({ target }) => {
  const camera = cameras.find(({ id }) => `${id}` === wanted.camera);
  if (camera && target.value !== '-1') kzweb.ptz(camera, target.value);
});

/** As the field wants it: local time, without a zone. */
const toFieldText = (date) => new Date(date - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19);
find('time').value = toFieldText(new Date(Date.now() - 10 * 60_000));

// The viewer has logged out when the page was left. A browser that has kept the page brings it back as it was.
window.addEventListener('pageshow', ({ persisted }) => persisted && location.reload());
