/** Not built yet. */
export const SplashScreenPage = () => null;
