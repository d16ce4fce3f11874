import * as KZWEB2 from '../../../api-v2';
import store from '../../store';
import { addWebService } from '../../store/service';
import { toUrl } from '../../store/WebService';
import ServiceStore from '../../stores/ServiceStore';

/** The web service at an address; it is added when the user has none there. */
export function findWebService(address: string): KZWEB2.Service {
  const url = new KZWEB2.Service(toUrl(address)).url();
  const find = () => ServiceStore.getServices().find((service) => service.url() === url);
  const known = find();
  if (known) return known;

  const { none } = KZWEB2.serviceAuthTypes;
  const nobody = { username: '', password: '' };
  store.dispatch(addWebService({ url: address, authType: none, passthrough: true, ...nobody }));
  const added = find();
  if (!added) throw new Error('The web service could not be added.');
  return added;
}
