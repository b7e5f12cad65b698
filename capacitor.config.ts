/** How the native apps are made from the web build; `docs/phone.md` describes the steps. */
export default {
  appId: 'app.zolt',
  appName: 'Zolt',
  webDir: 'dist',
  // Nothing that the app writes to its console leaves a release build.
  loggingBehavior: 'debug',
  plugins: {
    // The first screen hides the splash screen when it is ready.
    SplashScreen: { launchAutoHide: false },
    Keyboard: { resize: 'native' },
    CapacitorSQLite: { iosIsEncryption: false, androidIsEncryption: false },
    FirebaseMessaging: { presentationOptions: ['badge', 'alert'] },
    LocalNotifications: { smallIcon: 'logo', iconColor: '#45549f' },
  },
}
