/*
 * Builds the lines that head an exported log: product, device, web view, log level, then one line
 * per web service.
 */
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { Logger, LogLevel } from '../../../libs/Logger';
import { OemContent } from '../../../libs/OemContent';
import ServiceStore from '../../../stores/ServiceStore';

/** What the support has to know beside the log, a line for each, untranslated as that is. */
export function describeInstallation(): string[] {
  // Looks up the level's name by its value, so a level equal to LogLevel.ERROR is written as
  // "ERROR". Without a match the name is undefined, and the line says so.
  const [level] = Object.entries(LogLevel).find(([, value]) => value === Logger.getLevel()) ?? [];
  const services = ServiceStore.getServices().map((service) => {
    const version = ServiceStore.getVersion(service) ?? 'of unknown version';
    const address = ServiceStore.getAddressType(service) ?? 'unknown';
    return `Web service: ${service.name}, ${version}, address: ${address}`;
  });
  return [
    `${OemContent.productName} ${OemContent.version}`,
    `Device: ${DeviceUtils.getModel()} ${DeviceUtils.getVersionString()}`,
    `Web view: ${navigator.userAgent}`,
    `Log level: ${level}`,
    ...services,
  ];
}
