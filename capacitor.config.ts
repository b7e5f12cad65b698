/** Swift would take these plugins for the packages of the same names that they use, unless they lie elsewhere. */
const renamed = { symlink: true }

/** How `npm run phone` makes the native apps from the web build; see `docs/phone.md`. */
export default {
  appId: 'app.zolt',
  appName: 'Zolt',
  webDir: 'dist',
  // Nothing that the app writes to its console leaves a release build.
  loggingBehavior: 'debug',
  // The style sheets need `:has()`. An older web view gets a page that says what to update.
  android: { minWebViewVersion: 105 },
  server: { errorPath: 'outdated.html' },
  // Links of payment pages that the in-app browser hands to the app; `src/platform/browser.ts` opens them.
  cordova: { preferences: { AllowedSchemes: 'upi,phonepe,paytmmp,tez,gpay,bhim' } },
  experimental: {
    ios: {
      spm: {
        packageOptions: {
          '@capacitor-firebase/analytics': renamed,
          '@capacitor-firebase/crashlytics': renamed,
          '@capacitor-firebase/messaging': renamed,
        },
      },
    },
  },
  plugins: {
    // The first screen hides the splash screen when it is ready. With a fade-out, some phones with Android 12 or 13
    // crash when the app is left before.
    SplashScreen: { launchAutoHide: false, launchFadeOutDuration: 0 },
    // The page reaches under the phone's bars from the first frame on, and leaves their space itself.
    SystemBars: { initialViewportFitValueHint: 'cover' },
    Keyboard: { resize: 'native' },
    CapacitorSQLite: { iosIsEncryption: false, androidIsEncryption: false },
    FirebaseMessaging: { presentationOptions: ['badge', 'alert'] },
    LocalNotifications: { smallIcon: 'logo', iconColor: '#45549f' },
  },
}
