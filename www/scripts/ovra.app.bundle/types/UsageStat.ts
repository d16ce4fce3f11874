/** One line of the usage statistics that the user allows to be sent. */
export type UsageStat = { name: string; value: string | number | boolean };
