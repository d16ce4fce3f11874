/** Whether the screen stays awake. */
export const DeviceSettingsSection = () => null;
