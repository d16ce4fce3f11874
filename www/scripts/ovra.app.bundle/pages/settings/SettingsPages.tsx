/*
 * Composes the settings pages from sections, each inside a `SettingsFrame`. The pages hold no
 * state and pass no data to their sections, so a section works the same on each page that shows
 * it. Titles are marked with `KZ.N_` and passed on untranslated, as the frame expects.
 */
import { ApplicationSection } from './application/ApplicationSection';
import { CameraSettingsSection } from './camera/CameraSettingsSection';
import { PushNotificationsSection } from './PushNotificationsSection';
import { SecurityIntegrationsSection } from './SecurityIntegrationsSection';
import { SettingsFrame } from './SettingsFrame';
import { ActivityTimeoutSectionItem } from './system/ActivityTimeoutSectionItem';
import { AdvancedSettingsOtherSection } from './system/AdvancedSettingsOtherSection';
import { DeviceSettingsSection } from './system/DeviceSettingsSection';
import { SystemAlertsSection } from './system/SystemAlertsSection';
import { VideoPushSection } from './VideoPushSection';

// One page for each area of settings, and two that gather several.

export const CameraSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Camera Settings')}>
    <CameraSettingsSection />
  </SettingsFrame>
);

export const PushNotificationsSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Push Notifications')}>
    <PushNotificationsSection />
  </SettingsFrame>
);

/**
 * Without an enabled device the section renders nothing, and only the frame is left.
 */
export const SecurityIntegrationsSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Security Integrations')}>
    <SecurityIntegrationsSection />
  </SettingsFrame>
);

export const VideoPushSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Video Push')}>
    <VideoPushSection />
  </SettingsFrame>
);

export const ApplicationSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Application')}>
    <ApplicationSection />
  </SettingsFrame>
);

/**
 * Its sections are split between the two gathering pages: the alerts are on `SettingsPage`, the
 * other two on `AdvancedSettingsPage`.
 */
export const SystemSettingsPage = () => (
  <SettingsFrame title={KZ.N_('System')}>
    <SystemAlertsSection />
    <ActivityTimeoutSectionItem />
    <AdvancedSettingsOtherSection />
  </SettingsFrame>
);

/**
 * Shares no section with `AdvancedSettingsPage`, so a new section has to be added to the fitting
 * one by hand.
 */
export const SettingsPage = () => (
  <SettingsFrame>
    <VideoPushSection />
    <SystemAlertsSection />
    <SecurityIntegrationsSection />
    <PushNotificationsSection />
    <ApplicationSection />
  </SettingsFrame>
);

export const AdvancedSettingsPage = () => (
  <SettingsFrame title={KZ.N_('Advanced Settings')}>
    <CameraSettingsSection />
    <DeviceSettingsSection />
    <ActivityTimeoutSectionItem />
    <AdvancedSettingsOtherSection />
  </SettingsFrame>
);
