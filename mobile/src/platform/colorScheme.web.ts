/** The browser build renders its date and time dialogs itself, in the app's theme. */
export const setNativeColorScheme: typeof import('./colorScheme').setNativeColorScheme = () => {};
