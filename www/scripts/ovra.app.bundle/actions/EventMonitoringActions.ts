import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { LiveCamera } from '../types/LiveCamera';
import type { EventPart, Gap, HeldEvents, ReceivedEvents } from '../types/Occurrence';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';

export type FetchedProfiles = { server: KZWEB2.Server; profiles: readonly KZWEB2.EventMonitorProfile[] };

/** An event that the user has opened themselves, and when it happened. */
export type OpenedEvent = { event: KZWEB2.EventMonitorLinkEvent; time: Date };

/** What an event puts on the live page. Whatever is missing stays as it is there. */
export type EventContent = {
  event: KZWEB2.EventMonitorLinkEvent;
  panels?: { layout: KZWEB2.Layout; cameras: readonly LiveCamera[] };
  /** That of a view, for which null is none. With any other picture the user hears what is their own. */
  audioInput?: KZWEB2.AudioDevice | null;
  /** The id of the tour that plays there from now on. */
  tourId?: string;
  /** The recorders that have it. */
  ownerKeys?: readonly string[];
};

/** The event whose microphone is heard on the live page, if there is any. */
export type HeardEvent = {
  event?: KZWEB2.EventMonitorLinkEvent;
  /** Missing also while its recorder is logged out, or a view brings sound of its own. */
  device?: KZWEB2.AudioDevice;
};

/** What can happen to event-monitoring profiles, and to the events that their links raise. */
class EventMonitoringActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Runs a profile on the live page. One that runs already goes on as it was. */
  setActiveProfile(profile: KZWEB2.EventMonitorProfile) {
    return profile;
  }

  /** Ends the profile that runs. */
  deleteActiveProfile() {
    return {};
  }

  /** Pauses the active profile, or lets it go on. */
  setPlaying(isPlaying: boolean) {
    return isPlaying;
  }

  addReceivedEvents(received: ReceivedEvents) {
    return received;
  }

  deleteReceivedEvent(event: KZWEB2.EventMonitorLinkEvent) {
    return event;
  }

  /** The same for several events. Once none is left, the list has nothing more to say of missing ones either. */
  deleteReceivedEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    return events;
  }

  /** Ends the events whose time is over. */
  endOldEvents() {
    return {};
  }

  /** Has the time of some events stand still, as long as nobody can see or hear them. */
  holdEvents(held: HeldEvents) {
    return held;
  }

  /** Tells which events are before the user from now on. Those that have been there long enough count as read. */
  noteShownEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    return events;
  }

  /** Counts an event as read. */
  acknowledgeReceivedEvent(event: KZWEB2.EventMonitorLinkEvent) {
    return event;
  }

  /** The same for several events. */
  readEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    return events;
  }

  /** Has the live page show an event for its full time, unless something happens meanwhile. A paused profile goes on. */
  setActiveProfileEvent(event: KZWEB2.EventMonitorLinkEvent) {
    return event;
  }

  /** Ends the picture or the sound of an event on the live page. None takes its place until the next one comes. */
  deleteActiveProfileEvent(part: EventPart) {
    return part;
  }

  /**
   * Shows an event that the user has opened by its notification, within the profile that runs, or else within its own. Where it has been
   * received already, that very event is shown.
   */
  openEvent(opened: OpenedEvent) {
    return opened;
  }

  /** Puts what an event calls for on the live page. It counts neither as a use nor as the user's view. */
  showEvent(content: EventContent) {
    return content;
  }

  /** Lets the user hear the microphone of an event, or again what the live page has by itself. The picture stays. */
  hearEvent(heard: HeardEvent) {
    return heard;
  }

  /** Tells that there is nothing to show of an event for now. It stays unread. */
  passOverEvent(event: KZWEB2.EventMonitorLinkEvent) {
    return event;
  }

  /** Gives events their turn that were passed over, since a recorder has listed what they call for. */
  reconsiderEvents(events: readonly KZWEB2.EventMonitorLinkEvent[]) {
    return events;
  }

  /** Tells whether the web services answer when they are asked for events. */
  setReceiving(isReceiving: boolean) {
    return isReceiving;
  }

  /** Tells until when no event can have been missed, by the clock of this device. */
  noteHeard(until: Date) {
    return until;
  }

  /** Tells of a time of which no web service remembers the events any more. */
  noteGap(gap: Gap) {
    return gap;
  }

  /** Sets the user's own live view and tour aside, unless they are. */
  setRestoreAction() {
    return {};
  }

  /** Gives the live page back what was set aside. */
  restoreLive() {
    return {};
  }

  fetchProfiles(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(EventMonitoringActions, 'fetchProfiles', server, renewal);
    server.service.getEventMonitorProfiles(report, [server]);
    return renewal ? undefined : server;
  }

  fetchProfilesSuccess(
    server: KZWEB2.Server,
    profiles: readonly KZWEB2.EventMonitorProfile[],
  ): FetchedProfiles {
    return { server, profiles };
  }

  fetchProfilesError(server: KZWEB2.Server) {
    return server;
  }
}

const EventMonitoringActions = appFlux.createActions(EventMonitoringActionSet, 'EventMonitoringActions');
export default EventMonitoringActions;
