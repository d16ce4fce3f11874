import type * as KZWEB2 from '../../../api-v2';
import PanelStore from '../PanelStore';
import ServiceStore from '../ServiceStore';

/** What is heard with a panel group, unless its web service can't search recorded sound. */
export function getSearchableAudio(groupId: string): KZWEB2.AudioDevice | undefined {
  const audio = PanelStore.getAudioInput(groupId);
  const isSupported =
    audio && ServiceStore.apiMethodSupported(audio.server.service, 'KZWEB2.Search.getSearch (Audio)');
  return isSupported ? audio : undefined;
}
