// A value that isn't listed is kept as it comes.
export const SerialDeviceTypes = { Unknown: 0, Uart: 1, Ip: 2 } as const;
export const SerialPortUses = { Unused: 0, Data: 1 } as const;
export const SerialPortParity = { None: 0, Odd: 1, Even: 2 } as const;
export const SerialPortFlowControl = { None: 0, Software: 1, Hardware: 2 } as const;
export const SerialIpTypes = { TCP: 0, UDP: 1 } as const;
export const SerialProfileMarkerTypes = { Standard: 0 } as const;
/**
 * `Before` is 0 and so counts as false: a plain test for truth would take it for a position that
 * isn't given. Compare with the member instead.
 */
export const SerialProfileRuleFieldPositions = { Before: 0, After: 1 } as const;
export const SerialProfileRuleOperatorTypes = { Equal: 0, NotEqual: 1, Less: 2, Greater: 3 } as const;
