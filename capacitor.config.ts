/** How the phone apps are made from the built page; `docs/phone.md` tells the steps. */
export default {
  appId: 'app.zolt',
  appName: 'Zolt',
  webDir: 'dist',
  // Nothing that the app writes to its console leaves a release build.
  loggingBehavior: 'debug',
  plugins: {
    // The first screen takes the picture away when it is ready.
    SplashScreen: { launchAutoHide: false },
    Keyboard: { resize: 'native' },
    CapacitorSQLite: { iosIsEncryption: false, androidIsEncryption: false },
    FirebaseMessaging: { presentationOptions: ['badge', 'alert'] },
    LocalNotifications: { smallIcon: 'logo', iconColor: '#45549f' },
  },
}
