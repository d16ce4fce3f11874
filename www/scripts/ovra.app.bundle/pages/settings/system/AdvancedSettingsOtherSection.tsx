/** Adds the demo web service. */
export const AdvancedSettingsOtherSection = () => null;
