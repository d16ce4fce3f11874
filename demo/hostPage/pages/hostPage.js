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
let views = [];
let frame;
/** Another one for each system that is chosen: what an earlier one lists comes too late. */
let visit = {};

/** Milliseconds until a list is asked for again that hasn't come. The library tells of an answer, and never of silence. */
const PATIENCE = 8000;
/** So often a list must have been empty before it counts as that. */
const DOUBTS = 3;

const pause = (time) => new Promise((resolve) => setTimeout(resolve, time));

/** Asks for a list until there is an answer, be it a late one. */
function insist(ask, isWanted) {
  return new Promise((resolve) => {
    const attempt = () => ask((list) => list !== -1 && end(list));
    const timer = setInterval(() => (isWanted() ? attempt() : end([])), PATIENCE);
    const end = (list) => {
      clearInterval(timer);
      resolve(list);
    };
    attempt();
  });
}

/** Asks for lists one after the other, since the library makes one call at a time, and then again for those that were empty. */
async function takeLists(lists, isWanted = () => true) {
  let missing = lists;
  for (let round = 0; round < DOUBTS && missing.length > 0; round += 1) {
    if (round > 0) await pause(PATIENCE);
    const empty = [];
    for (const list of missing) {
      const entries = await insist(list.ask, isWanted);
      if (!isWanted()) return;
      if (entries.length > 0) list.take(entries);
      else empty.push(list);
    }
    missing = empty;
  }
}

/** Milliseconds after which the key is asked for again: a web service that has restarted has another one. */
const KEY_PERIOD = 10_000;

/** Recorders that need no log-in want the web service's key in its place. The viewer renews its own. */
const learnKey = (proceed = () => {}) =>
  service.getResourceKey((status, key) => {
    if (status.success) kzweb.key = key;
    proceed();
  });
setInterval(() => learnKey(), KEY_PERIOD);

say('Asking for the systems.');
takeLists([
  {
    ask: (answer) => learnKey(() => kzweb.getServers(answer)),
    take(listed) {
      recorders = listed;
      find('system').replaceChildren(...listed.map(({ name, sID }) => new Option(name, sID)));
      chooseSystem();
    },
  },
]).then(() => recorders.length > 0 || say('There is no system.'));

find('system').addEventListener('change', chooseSystem);

function chooseSystem() {
  closeViewer();
  const recorder = recorders.find(({ sID }) => sID === find('system').value);
  if (!recorder) return;
  find('loginHint').textContent = recorder.login
    ? 'This system wants a log-in.'
    : 'Without a log-in you can watch. Log in to turn cameras and to switch triggers.';
  find('login').hidden = false;
  if (!recorder.login) open(recorder.sID);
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
      keepLogin(server, login);
    };
    const login = [username.value, password.value];
    server.login(follow, ...login);
  });
});

/** Milliseconds between two looks whether a log-in still holds: a system that has restarted knows none. */
const CHECK_PERIOD = 20_000;

/** Logs in again once the log-in has ended, and goes on with what is shown. Only a refusal leaves that to the user. */
async function keepLogin(server, login) {
  const own = visit;
  let isOpen = true;
  while (isOpen) {
    await pause(CHECK_PERIOD);
    if (visit !== own) return;
    isOpen = await new Promise((resolve) =>
      server.checkSession((_status, isValid) => resolve(isValid !== false)),
    );
  }
  const status = await new Promise((resolve) => server.login(resolve, ...login));
  if (visit !== own) return server.logout(() => {});
  if (status.errorCode && !status.isPresumed) return chooseSystem();
  if (status.success) {
    const { camera, time } = wanted;
    closeViewer();
    open(server.sessionId, camera, time);
  }
  keepLogin(server, login);
}

/** Lists what a system has, and shows a camera, the first one unless told otherwise. */
function open(session, camera, time) {
  const own = visit;
  wanted.server = session;
  say('Asking for the cameras.');
  const list = (name, take) => ({ ask: (answer) => kzweb[name](session, answer), take });
  const lists = [
    list('getList', (listed) => takeCameras(listed, camera, time)),
    list('getViews', showViews),
    list('getTriggers', showTriggers),
  ];
  const isWanted = () => visit === own;
  takeLists(lists, isWanted).then(() => {
    if (isWanted() && cameras.length === 0) say('This system has no camera.');
  });
}

function takeCameras(listed, camera, time) {
  cameras = listed.filter(({ disabled }) => !disabled);
  showCameras();
  const [first] = cameras;
  if (first) show(camera || first.id, time);
}

function showViews(listed) {
  views = listed;
  const all = new Option('All cameras', '');
  find('view').replaceChildren(all, ...views.map(({ name }, index) => new Option(name, index)));
  showCameras();
}

find('view').addEventListener('change', showCameras);

function showTriggers(triggers) {
  find('triggers').replaceChildren(
    ...triggers.map((trigger) => createRow(trigger.name, () => trigger.toggle(1))),
  );
}

/** The cameras of the chosen view, or all of them. */
function showCameras() {
  const shown = views[find('view').value]?.cameras.map((panel) => panel?.camera);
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
  visit = {};
  wanted.server = '';
  wanted.camera = '';
  cameras = [];
  showViews([]);
  showTriggers([]);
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
