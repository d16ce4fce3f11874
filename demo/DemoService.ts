import type { IncomingMessage, ServerResponse } from 'node:http';
import { EventMonitorLinkSourceTypes } from '../www/scripts/api-v2/head/eventTypes';
import { VideoPushCapabilities } from '../www/scripts/api-v2/head/mediaTypes';
import { accountTypes } from '../www/scripts/api-v2/head/permissionTables';
import { securityIntegrationsDeviceConnectionStatus } from '../www/scripts/api-v2/head/securityIntegrationsTypes';
import { triggerState } from '../www/scripts/api-v2/head/states';
import { allowOrigin } from './allowOrigin';
import { changePassword, revokeLoginTokens } from './changePassword';
import { stateOf } from './conditions';
import { madeOn, viewsOn } from './digitalViews';
import { Entrances } from './Entrances';
import { begin } from './events/beginnings';
import { findLink } from './events/findLink';
import { setOffRule } from './events/sightings';
import { callbackOf, type DemoReply, type DemoRequest, logged, type Route, readRequest, send } from './http';
import { sendFile } from './pages/routes';
import { WebRoot } from './pages/WebRoot';
import { diceFor } from './pictures/dice';
import { headOf } from './ptzHeads';
import { notifyClients } from './pushNetwork/notifyClients';
import { pushNetwork } from './pushNetwork/PushNetwork';
import { Refusal } from './Refusal';
import { takeRights } from './rights';
import { createRoutes } from './routes';
import { Site } from './Site';
import { SteeredPaths } from './SteeredPaths';
import { setStates } from './securityDevices/intrusion';
import { defaultOsd } from './site/cameraSettings';
import type { Camera } from './site/records';
import type { SecurityDevice, Sensor } from './site/securityDevices';
import { operators } from './site/userGroups';
import type {
  Answer,
  ArchivedClip,
  BrokerBehaviour,
  BrokerSocket,
  CameraFormat,
  CameraSettings,
  CameraStatus,
  Change,
  DemoAddresses,
  DemoOptions,
  Display,
  Id,
  LoggedRequest,
  LoginKind,
  MadeView,
  Maintenance,
  OpenView,
  Protocol,
  PtzCommand,
  PtzPosition,
  PushClient,
  PushedEvent,
  RecordingDevice,
  SearchKind,
  SensorAction,
  SensorStates,
  SingleRight,
  SoundFault,
  SteeredRequests,
  Steering,
  StreamFault,
  Stretch,
  TalkBack,
  TriggerSwitch,
} from './steering';

/** Clients that poll pictures for days must not fill the memory. */
const KEPT_REQUESTS = 10_000;

/** A web service with recorders behind it, as far as a client can tell. */
export class DemoService implements Steering {
  readonly #entrances = new Entrances((incoming, response) => this.#receive(incoming, response));
  readonly #site: Site;
  readonly #routes: ReadonlyMap<string, Route>;
  readonly #paths: SteeredPaths;
  readonly #anyOrigin: boolean;
  readonly #stopNotifying: () => void;
  #requests: LoggedRequest[] = [];

  private constructor(options: DemoOptions) {
    this.#anyOrigin = options.anyOrigin ?? false;
    this.#entrances.directory = options.directory ?? '';
    this.#site = new Site(this.#entrances, options);
    this.#routes = createRoutes(this.#site);
    this.#paths = new SteeredPaths(this.#site.sessions);
    this.#stopNotifying = notifyClients(this.#site, this);
  }

  /** Starts a web service of its own, on a port of its own. */
  static async start(options: DemoOptions = {}): Promise<DemoService> {
    const service = new DemoService(options);
    await service.#site.configuration.ports.open(options.protocol, options.port, options.host);
    service.#site.configuration.log.note('INFO', 'The web service has started.');
    return service;
  }

  /** The address that a client is given; ends in "/". A restart may change it. */
  get url(): string {
    return this.#site.configuration.ports.address;
  }

  async stop(): Promise<void> {
    this.#site.configuration.restarts.cancel();
    this.#stopNotifying();
    this.#site.naturalEvents.stop();
    await Promise.all([this.#entrances.closeAll(), this.#site.broker.close()]);
  }

  answer(which: SteeredRequests, ...answers: Answer[]): void {
    this.#paths.answer(which, answers);
  }

  answerOne(which: SteeredRequests, answer: Answer): void {
    this.#paths.answerOne(which, answer);
  }

  delay(which: SteeredRequests, milliseconds: number): void {
    this.#paths.delay(which, milliseconds);
  }

  hold(which: SteeredRequests): void {
    this.#paths.hold(which);
  }

  release(which: SteeredRequests): void {
    this.#paths.release(which);
  }

  releaseOne(which: SteeredRequests): void {
    this.#paths.releaseOne(which);
  }

  seizeOne(which: SteeredRequests): void {
    this.#paths.seizeOne(which);
  }

  setVersion(version: string, availableVersion = version): void {
    this.#site.version = version;
    this.#site.availableVersion = availableVersion;
  }

  setAddresses(addresses: DemoAddresses): void {
    this.#site.addresses = addresses;
  }

  openAddress(protocol?: Protocol): Promise<string> {
    return this.#entrances.open(protocol);
  }

  closeAddress(url: string): Promise<void> {
    return this.#entrances.close(url);
  }

  refuseLogins(recorder: Id, status?: number): void {
    this.#site.findRecorder(recorder).refusesWith = status;
  }

  setPassword(recorder: Id, username: string, password: string): void {
    const user = this.#site.findRecorder(recorder).users.find(({ name }) => name === username);
    if (!user) throw new Error(`There is no user ${username}.`);
    changePassword(this.#site, user, password);
  }

  revokeLoginTokens(recorder: Id): void {
    revokeLoginTokens(this.#site, this.#site.findRecorder(recorder).users);
  }

  changes(): Change[] {
    return this.#site.journal.changes;
  }

  addAccounts(recorder: Id, count: number): void {
    const { users } = this.#site.findRecorder(recorder);
    const { name: groupName } = operators();
    for (let number = 1; number <= count; number++) {
      const name = `Account ${number}`;
      users.push({ name, password: name, groupName, accountType: accountTypes.local });
    }
  }

  manageUsers(recorder: Id, isManaged: boolean): void {
    this.#site.findRecorder(recorder).hasManagedUsers = isManaged;
  }

  setCameraStatus(recorder: Id, id: Id, { motion, loss }: CameraStatus): void {
    const camera = this.#findCamera(recorder, id);
    const { VideoMotion, VideoLoss } = EventMonitorLinkSourceTypes;
    const beginnings = [
      ...(motion && !camera.hasMotion ? [VideoMotion] : []),
      ...(loss && !camera.hasNoVideo && camera.signal?.lostAt === undefined ? [VideoLoss] : []),
    ];
    camera.hasMotion = motion;
    camera.hasNoVideo &&= loss;
    if (camera.signal) camera.signal.lostAt = loss ? (camera.signal.lostAt ?? Date.now()) : undefined;
    for (const type of beginnings) {
      begin(this.#site, { recorder: this.#site.findRecorder(recorder).id, type, id: camera.id });
    }
  }

  setWebRoot(place?: string): void {
    this.#site.webRoot = new WebRoot(place);
  }

  setPageDefaults(defaults: Record<string, string>): void {
    this.#site.pageDefaults = Object.entries(defaults);
  }

  limitFormats(...formats: CameraFormat[]): void {
    this.#site.formats = formats;
  }

  hideResolution(recorder: Id, id: Id): void {
    this.#findCamera(recorder, id).hidesResolution = true;
  }

  takeRights(recorder: Id, ...rights: SingleRight[]): void {
    const { passthrough, userGroups } = this.#site.findRecorder(recorder);
    for (const group of [passthrough, ...userGroups]) takeRights(group, rights);
  }

  setOffset(recorder: Id, minutesEastOfGreenwich: number): void {
    this.#site.findRecorder(recorder).minutesEastOfGreenwich = minutesEastOfGreenwich;
  }

  setRecordings(recorder: Id, device: RecordingDevice, stretches: readonly Stretch[]): void {
    const recording =
      'camera' in device
        ? this.#findCamera(recorder, device.camera)
        : findDevice(this.#site.findRecorder(recorder).audioDevices, device.microphone);
    recording.stretches = stretches;
  }

  setClips(recorder: Id, camera: Id, clips: readonly ArchivedClip[]): void {
    this.#findCamera(recorder, camera).archivedClips = clips;
  }

  addCloudCameras(count: number): void {
    this.#site.foreignCloudCameras = count;
  }

  stopRetrieval(part: number, reason: 'errorSpace' | 'errorUnknown'): void {
    this.#site.retrievalStop = { part, reason };
  }

  openSearches(): Record<SearchKind, number> {
    return this.#site.sessions.countSearches();
  }

  openExports(): number {
    return this.#site.exports.count;
  }

  failExports(part?: number): void {
    this.#site.exports.failAt(part);
  }

  refuseSessionChecks(isRefusing: boolean): void {
    this.#site.refusesSessionChecks = isRefusing;
  }

  endSession(sessionId: string): void {
    this.#site.sessions.end(sessionId);
  }

  endSessions(): void {
    this.#site.endSessions();
  }

  openSessions(recorder: Id): number {
    return this.#site.sessions.on(this.#site.findRecorder(recorder)).length;
  }

  openLogins(): Record<LoginKind, number> {
    const { sessions, serviceTokens, archiveTokens, deviceLogins } = this.#site;
    return {
      recorder: sessions.countLogins(),
      service: serviceTokens.countValid(),
      archive: archiveTokens.countValid(),
      device: deviceLogins.countValid(),
    };
  }

  secrets(): string[] {
    return this.#site.secrets.list();
  }

  cutConnections(): void {
    this.#entrances.cutConnections();
    this.#site.broker.cut();
  }

  setOffline(isOffline: boolean): void {
    this.#site.setOffline(isOffline);
  }

  getPtzPosition(recorder: Id, id: Id): PtzPosition {
    const head = headOf(this.#findCamera(recorder, id));
    if (!head) throw new Error(`Camera ${id} doesn't move.`);
    return head.positionAt(Date.now());
  }

  getCameraSettings(recorder: Id, id: Id): CameraSettings {
    const camera = this.#findCamera(recorder, id);
    const { name, osd = defaultOsd } = camera;
    return { name, osd, speeds: headOf(camera)?.speeds };
  }

  openViews(id: Id): OpenView[] {
    const recorder = this.#site.findRecorder(id);
    const isOpen = (s: string) => s === `${recorder.id}` || this.#site.sessions.recorderOf(s) !== undefined;
    return viewsOn(recorder)
      .filter(({ s }) => isOpen(s))
      .map(({ camera, source, type, speeds }) => ({ id: camera.id, camera: source.id, kind: type, speeds }));
  }

  madeViews(recorder: Id): MadeView[] {
    return madeOn(this.#site.findRecorder(recorder));
  }

  ptzCommands(): PtzCommand[] {
    return this.#site.ptzCommands;
  }

  openStreams(): number {
    return this.#site.streams.count;
  }

  openStreamsByCamera(recorder: Id): Record<string, number> {
    return this.#site.streams.countByCamera(this.#site.findRecorder(recorder));
  }

  pauseStreams(): void {
    this.#site.streams.isPaused = true;
  }

  resumeStreams(): void {
    this.#site.streams.isPaused = false;
  }

  disturbStreams(fault: StreamFault): void {
    this.#site.streams.disturb(fault);
  }

  switchClips(): void {
    this.#site.streams.switchClips();
  }

  openSounds(): number {
    return this.#site.listeners.count;
  }

  pauseSound(): void {
    this.#site.listeners.pause();
  }

  resumeSound(): void {
    this.#site.listeners.resume();
  }

  disturbSound(fault: SoundFault): void {
    this.#site.listeners.disturb(fault);
  }

  setSoundClock(rate: number): void {
    this.#site.listeners.clock = rate;
  }

  setSoundPieces(bytes?: number): void {
    this.#site.listeners.pieceLength = bytes;
  }

  talkBack(): TalkBack[] {
    return this.#site.speakers.played();
  }

  sensorActions(): SensorAction[] {
    return this.#site.sensorActions;
  }

  getSensor(recorder: Id, device: Id, id: Id): SensorStates {
    const { status, alarm } = findSensor(this.#findSecurityDevice(recorder, device), id);
    return { status, alarm };
  }

  setSensor(recorder: Id, device: Id, id: Id, states: Partial<SensorStates>): void {
    const owner = this.#findSecurityDevice(recorder, device);
    setStates(owner, findSensor(owner, id), states);
  }

  setDevice(recorder: Id, id: Id, state: { isConnected?: boolean; isListed?: boolean }): void {
    const device = this.#findSecurityDevice(recorder, id);
    const { isConnected, isListed = !device.isRemoved } = state;
    if (isConnected !== undefined) {
      const { connectionSuccessful, notConnected } = securityIntegrationsDeviceConnectionStatus;
      device.connectionStatus = isConnected ? connectionSuccessful : notConnected;
    }
    device.isRemoved = !isListed;
  }

  endDeviceLogin(recorder: Id, device: Id): void {
    this.#site.deviceLogins.endOn(this.#findSecurityDevice(recorder, device));
  }

  limitDeviceLogins(milliseconds?: number): void {
    this.#site.deviceLogins.limit = milliseconds;
  }

  refuseDeviceLogouts(isRefusing: boolean): void {
    this.#site.deviceLogins.refusesLogouts = isRefusing;
  }

  triggerSwitches(): TriggerSwitch[] {
    return this.#site.triggerSwitches;
  }

  setTrigger(recorder: Id, id: Id, isOn: boolean): void {
    const { id: owner, triggers } = this.#site.findRecorder(recorder);
    const trigger = findDevice(triggers, id);
    if (isOn && stateOf(trigger, new Date()) !== triggerState.on) {
      begin(this.#site, { recorder: owner, type: EventMonitorLinkSourceTypes.SoftTrigger, id: trigger.id });
    }
    trigger.switchedOn = undefined;
    trigger.staysOn = isOn;
  }

  triggerLink(id: Id, guid: string, item?: Id, extraId = ''): void {
    const recorder = this.#site.findRecorder(id);
    const found = findLink(this.#site, guid);
    if (!found) throw new Error(`There is no link ${guid}.`);
    this.#site.occurrences.note({
      recorder: recorder.id,
      guid,
      id: `${item ?? found.link.source?.id ?? ''}`,
      extraId,
      time: Date.now(),
    });
  }

  triggerLinks(id: Id, name: string, count: number, seed: string): void {
    const recorder = this.#site.findRecorder(id);
    const { Default } = EventMonitorLinkSourceTypes;
    const links = recorder.profiles
      .filter((profile) => profile.name === name)
      .flatMap(({ events }) => events.filter(({ source }) => source && source.type !== Default));
    const dice = diceFor(seed, 0);
    for (let number = 0; number < count; number++) {
      const link = links[Math.floor(dice(number) * links.length)];
      if (!link) throw new Error(`There is no link in a profile ${name}.`);
      this.triggerLink(id, link.guid, undefined, `${seed} ${number}`);
    }
  }

  async triggerRule(id: Id, rule: Id): Promise<void> {
    const recorder = this.#site.findRecorder(id);
    await setOffRule(this.#site, recorder, findDevice(recorder.analyticRules, rule));
  }

  setNaturalEvents(isOn: boolean): void {
    this.#site.naturalEvents.switch(isOn);
  }

  pushClients(): PushClient[] {
    return this.#site.pushClients.list();
  }

  notify(token: string, notification: unknown): void {
    pushNetwork.send(token, notification);
  }

  refuseFcm(isRefusing: boolean): void {
    this.#site.hasFcm = !isRefusing;
  }

  displays(): Display[] {
    return this.#site.displays.list();
  }

  addDisplay(name: string, fetchesAfter?: number): void {
    const { liveVideo, liveTours, liveFullScreen } = VideoPushCapabilities;
    const display = { name, capabilities: [liveVideo, liveTours, liveFullScreen], maxPanels: 16 };
    const recorders = this.#site.recorders.map(({ id }) => id);
    this.#site.displays.addStandIn(display, recorders, fetchesAfter);
  }

  pushTo(guid: string, event: PushedEvent): void {
    const display = this.#site.displays.find(guid);
    if (!display) throw new Error(`There is no display ${guid}.`);
    this.#site.displays.send(display, event, []);
  }

  forgetClients(): void {
    this.#site.pushClients.forgetAll();
    this.#site.displays.forgetAll();
  }

  setMaintenance(maintenance: Maintenance): void {
    const { configuration } = this.#site;
    Object.assign(configuration.maintenance, maintenance);
    void configuration.restarts.comeBack();
  }

  setBroker(behaviour: BrokerBehaviour): void {
    this.#site.broker.behave(behaviour);
  }

  cutBroker(): void {
    this.#site.broker.cut();
  }

  brokerSockets(): BrokerSocket[] {
    return this.#site.broker.sockets();
  }

  sendFromBroker(message: readonly number[] | string): void {
    this.#site.broker.send(typeof message === 'string' ? message : Buffer.from(message));
  }

  publish(topic: string, args: readonly unknown[], blob?: readonly number[]): void {
    this.#site.broker.publish(topic, args, blob && Buffer.from(blob));
  }

  requests(path?: string): LoggedRequest[] {
    return path === undefined ? this.#requests : this.#requests.filter((request) => request.path === path);
  }

  forgetRequests(): void {
    this.#requests = [];
  }

  #findCamera(recorder: Id, id: Id): Camera {
    return findDevice(this.#site.findRecorder(recorder).cameras, id);
  }

  #findSecurityDevice(recorder: Id, id: Id): SecurityDevice {
    return findDevice(this.#site.findRecorder(recorder).securityDevices, id);
  }

  async #receive(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      await this.#respond(await readRequest(incoming, this.#entrances.directory), response);
    } catch (error) {
      // A client that left, or sent too much, is no fault of this program.
      if (!incoming.errored) console.error('A request was dropped:', error);
      response.destroy();
    }
  }

  async #respond(request: DemoRequest, response: ServerResponse): Promise<void> {
    if (this.#isOpenToAnyOrigin(request)) allowOrigin(request, response);
    if (request.incoming.method === 'OPTIONS') {
      response.writeHead(204).end();
      return;
    }
    const entry = this.#log(request);
    const giveUp = () => {
      entry.isGivenUp = true;
    };
    response.once('close', giveUp);
    const end = () => {
      entry.endedAt ??= Date.now();
    };
    response.once('finish', end).once('close', end); // the first comes before the client can ask anew
    await this.#paths.wait(request);
    const answer = await this.#steeredAnswer(request);
    await this.#paths.keepAnswer(request);
    if (response.destroyed) return; // the client didn't wait, and a stream would never end
    if ('stream' in answer || answer.fault !== 'silence') response.off('close', giveUp);
    if ('stream' in answer) answer.stream(response);
    else send(response, request, answer);
  }

  /** Files are not: those of a development server are its whole folder of sources. */
  #isOpenToAnyOrigin({ path }: DemoRequest): boolean {
    return this.#anyOrigin || (!this.#site.isBefore('7.6') && this.#findOperation(path) !== undefined);
  }

  #log(request: DemoRequest): LoggedRequest {
    this.#site.secrets.rememberPasswords(request);
    const entry = logged(request);
    this.#requests.push(entry);
    if (this.#requests.length > 2 * KEPT_REQUESTS) this.#requests = this.#requests.slice(-KEPT_REQUESTS);
    return entry;
  }

  async #steeredAnswer(request: DemoRequest): Promise<DemoReply> {
    const given = this.#paths.nextAnswer(request);
    if (!given) return this.#answer(request);
    const isHalfOfOwn = given.fault === 'cut' && given.body === undefined;
    if (!isHalfOfOwn && !given.isCarriedOut) return given;
    const own = await this.#answer(request);
    if (!isHalfOfOwn) return given;
    return 'stream' in own ? { fault: 'drop' } : { ...own, ...given, body: own.body }; // a stream has no half
  }

  async #answer(request: DemoRequest): Promise<DemoReply> {
    const { log } = this.#site.configuration;
    const asked = `${request.method} ${request.path.replace(/\/.*/, '')}`; // what follows may be a client's id
    try {
      const reply = await this.#route(request);
      log.note(request.method === 'GET' ? 'DEBUG' : 'INFO', asked);
      return reply;
    } catch (error) {
      if (error instanceof Refusal) {
        const { message, status, errorCode } = error;
        log.note('WARNING', `${asked} was refused`);
        const errorText = this.#site.repeatsSessions ? [message, ...sessionsIn(request)].join(' ') : message;
        return { status, body: { success: false, errorText, errorCode } };
      }
      log.note('ERROR', `${asked} has failed`);
      console.error(`${request.path} could not be answered:`, error);
      return { status: 500, body: { success: false, errorText: 'Internal Server Error.' } };
    }
  }

  #route(request: DemoRequest): DemoReply | Promise<DemoReply> {
    if (request.query.has('callback') && !callbackOf(request)) throw new Refusal('No such callback', 400);
    const elsewhere = this.#site.configuration.ports.redirect(request);
    if (elsewhere) return { status: 307, headers: { Location: elsewhere } };
    const operation = this.#findOperation(request.path);
    if (!operation) return sendFile(this.#site.webRoot, request);
    const { route, argument } = operation;
    if (argument === undefined) return this.#site.journal.follow(request, () => route(request));
    return route({ ...request, argument: decodeArgument(argument) });
  }

  /** The route of a path, or that of the path above it, for which the last part is an argument. */
  #findOperation(path: string): { route: Route; argument?: string } | undefined {
    const own = this.#routes.get(path);
    if (own) return { route: own };
    const cut = path.lastIndexOf('/');
    const parent = cut > 0 ? this.#routes.get(path.slice(0, cut)) : undefined;
    return parent && { route: parent, argument: path.slice(cut + 1) };
  }
}

/** A recorder that needs no log-in is named by its id, which is no secret. */
const sessionsIn = ({ data }: DemoRequest): string[] =>
  [...data.getAll('s'), ...data.getAll('search_id')].filter((id) => !/^\d+$/.test(id));

function decodeArgument(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new Refusal(`"${text}" is no name.`, 400);
  }
}

function findDevice<Device extends { id: Id }>(devices: readonly Device[], id: Id): Device {
  const device = devices.find((listed) => `${listed.id}` === `${id}`);
  if (!device) throw new Error(`There is no device ${id}.`);
  return device;
}

const findSensor = ({ sensors }: SecurityDevice, id: Id): Sensor => {
  const sensor = sensors.find(({ sensorId }) => `${sensorId}` === `${id}`);
  if (!sensor) throw new Error(`There is no sensor ${id}.`);
  return sensor;
};
