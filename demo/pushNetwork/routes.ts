import { isUpgrade, type Route } from '../http';
import { Refusal } from '../Refusal';
import { pushNetwork } from './PushNetwork';

/** Where phones listen. It is no part of a web service, and merely lodges at the same address. */
export const pushNetworkRoutes = (): [path: string, route: Route][] => [
  [
    'pushNetwork',
    (request) => {
      const token = request.query.get('token');
      if (!isUpgrade(request) || !token) throw new Refusal('A phone needs a WebSocket and a token.', 426);
      return { stream: (response) => pushNetwork.connect(response, token) };
    },
  ],
];
