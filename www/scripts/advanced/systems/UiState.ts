/** Keeps in local storage what the user has arranged, and plays it back at the next start. */
export class UiState {}
