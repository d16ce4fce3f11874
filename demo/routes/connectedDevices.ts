/*
 * Tells clients which serial and network sources of text a recorder has, and the profiles by which
 * their text is read. Devices are limited to those the visitor's group may see, whereas
 * capabilities and profiles are told without such a filter.
 */
import { type RouteTable, succeed, withoutEmpty } from '../http';
import { hasSerial } from '../rights';
import type { Site } from '../Site';
import type { SerialAddress, SerialPort, SerialProfile } from '../site/connectedDevices';
import { visitorOf } from '../visitors';

/** The sources of text that a recorder keeps beside its video. */
export const connectedDeviceRoutes = (site: Site): RouteTable => ({
  serverSerialInfo: (request) => {
    // The visitor is looked up but not used: the capabilities below are the same for each
    // recorder.
    visitorOf(site, request);
    return succeed({
      serial: {
        supports: {
          advancedLineEnding: true,
          sotMarkers: true,
          xmlFormatting: false,
          replace: true,
          rules: true,
        },
        uart: 2,
        ip: 4,
        uses: [0, 1],
        ipTypes: [0],
      },
    });
  },

  serialDevices: (request) => {
    const { recorder, group } = visitorOf(site, request);
    // Ids travel as text. A device without a profile keeps null, which would otherwise become the
    // text "null".
    const describe = (device: SerialPort | SerialAddress) => ({
      ...device,
      id: `${device.id}`,
      profile: device.profile === null ? null : `${device.profile}`,
    });
    // Has to run before describe, as the right is checked against the numeric id.
    const isVisible = ({ id }: { id: number }) => hasSerial(group, id);
    const { uart, ip } = recorder.serial;
    return succeed(
      withoutEmpty({ uart: uart.filter(isVisible).map(describe), ip: ip.filter(isVisible).map(describe) }),
    );
  },

  serialProfiles: (request) =>
    succeed(
      withoutEmpty({ profiles: visitorOf(site, request).recorder.serial.profiles.map(describeProfile) }),
    ),
});

/**
 * Only id, name and the two markers come from the profile; the rest is the same for each one.
 */
const describeProfile = ({ id, name, start, end }: SerialProfile) => ({
  id: `${id}`,
  name,
  retention: 87_840,
  display: {
    fontName: 'Sans',
    fontSize: 10,
    fontStyle: 0,
    fontColor: 0xffffff,
    fontFamily: 0,
    fontWeight: 0,
    underline: false,
  },
  caseSensitivity: {
    transmissionMarkers: false,
    keywords: false,
    masks: false,
    replacements: false,
    rules: false,
  },
  markers: { type: 0, start, end },
});
