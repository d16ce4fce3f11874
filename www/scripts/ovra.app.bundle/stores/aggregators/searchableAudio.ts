import type * as KZWEB2 from '../../../api-v2';
import PanelStore from '../PanelStore';
import ServiceStore from '../ServiceStore';

/** Whether the web service of a device can search its recorded sound. It changes with `ServiceStore`. */
export const isAudioSearchable = ({ server }: KZWEB2.AudioDevice): boolean =>
  ServiceStore.apiMethodSupported(server.service, 'KZWEB2.Search.getSearch (Audio)');

/** What is heard with a panel group, unless its web service can't search recorded sound. */
export function getSearchableAudio(groupId: string): KZWEB2.AudioDevice | undefined {
  const audio = PanelStore.getAudioInput(groupId);
  return audio && isAudioSearchable(audio) ? audio : undefined;
}
