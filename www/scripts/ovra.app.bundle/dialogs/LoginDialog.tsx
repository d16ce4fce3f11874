/** Will ask for the log-in to an access-control device. It holds its place in the root until then. */
export const LoginDialog = () => null;
