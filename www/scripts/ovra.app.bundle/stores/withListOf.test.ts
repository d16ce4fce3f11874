/*
 * Checks, for five kinds of lists, that the order of the recorders decides which one is shown
 * under a name they share, and not the order of their answers. Each case has a function that hands
 * a recorder's list to the store by an action, and one that reads back a text in which that
 * recorder's name was put. The test lets the recorders answer from last to first and reads after
 * each answer.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import GroupsActions from '../actions/GroupsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import TourActions from '../actions/TourActions';
import ViewActions from '../actions/ViewActions';
import CameraStore from './CameraStore';
import EventMonitoringStore from './EventMonitoringStore';
import GroupsStore from './GroupsStore';
import TourStore from './TourStore';
import ViewStore from './ViewStore';

/** Each recorder has something called "Entrance", in which its own name stands. */
test.each<{ what: string; list: (server: KZWEB2.Server) => void; read: () => string | undefined }>([
  {
    what: 'camera of the live page',
    list: (server) =>
      ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 1, 0, 'Entrance')]),
    read: () => CameraStore.getCameras()[0]?.server,
  },
  {
    what: 'camera of a view',
    list(server) {
      const root = new KZWEB2.ViewFolder(0, '', 0);
      const item = new KZWEB2.ViewSlotItem('1', server, KZWEB2.Camera, 0);
      ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', root, [item])], [root]);
    },
    read: () => ViewStore.getView('Entrance')?.items[0]?.serverInstance?.name,
  },
  {
    what: 'step of a tour',
    list(server) {
      // The recorder's name takes the place of the view's name, since the tour itself is called
      // the same at each recorder.
      const tour = new KZWEB2.Tour('Entrance', null, [new KZWEB2.TourItem(1, 5, server.name)]);
      TourActions.fetchToursSuccess(server, [tour], []);
    },
    read: () => TourStore.getTour('Entrance')?.items[0]?.view,
  },
  {
    what: 'name of a group',
    list: (server) =>
      GroupsActions.fetchGroupsSuccess(server, [new KZWEB2.Group('1_/Entrance', server.name, '', 3, [])]),
    read: () => GroupsStore.getAllGroups()[0]?.name,
  },
  {
    what: 'description of an event profile',
    list(server) {
      // A profile is made with the web service and not with the recorder, so the description has
      // to tell which recorder it came from.
      const profile = new KZWEB2.EventMonitorProfile(server.service, 'Entrance', 0, server.name);
      EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
    },
    read: () => EventMonitoringStore.getProfile('Entrance')?.description,
  },
])('the first $what is that of the first recorder, also when that answers last', ({ list, read }) => {
  // This gives North 1, North 2, South 1 and South 2, in this order. The stores must know the
  // recorders before any list comes, since their places there are what the lists are sorted by.
  const recorders = ['North', 'South'].flatMap((site) => {
    const service = addService(`http://${site}.test/`);
    const servers = ['1', '2'].map((id) => new KZWEB2.Server(service, `${site} ${id}`, id, false));
    ServiceActions.fetchServersSuccess(service, servers);
    return servers;
  });
  // Each answer comes from a recorder that stands before all that have answered so far, so it must
  // take over at once. If the first answer decided, "South 2" would be read four times.
  const decisive = recorders.toReversed().map((server) => {
    list(server);
    return read();
  });
  expect(decisive).toEqual(['South 2', 'South 1', 'North 2', 'North 1']);
});
