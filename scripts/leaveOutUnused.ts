/**
 * Has a build take no more of these libraries than a page uses, however much their indexes offer.
 *
 * @param libraries folders whose modules do nothing by themselves while they load
 */
export const leaveOutUnused = (...libraries: readonly string[]) => ({
  treeshake: { moduleSideEffects: (id: string) => !libraries.some((folder) => id.includes(folder)) },
  // The paths of the web service stand in the scripts that ask at them. Otherwise, all would come with the first screen.
  optimization: { inlineConst: { mode: 'all' as const } },
});
