import ApplicationStore from '../stores/ApplicationStore';

/** Whether the user is being asked about a backup or the built-in defaults. Lesser questions wait for the answer. */
export const isConfigurationOffered = (): boolean =>
  ApplicationStore.getRestoreFile() !== '' || ApplicationStore.getDefaultsRestoreFile() !== '';
