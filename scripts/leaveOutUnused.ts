/** Has a build take no more of the client library than a page uses, however much its index offers. */
export const leaveOutUnused = {
  treeshake: { moduleSideEffects: (id: string) => !id.includes('/api-v2/') },
  // The paths of the web service stand in the scripts that ask at them. Otherwise, all would come with the first screen.
  optimization: { inlineConst: { mode: 'all' as const } },
};
