/** What the Android project needs beyond what Capacitor generates: edits of its texts, and files of its own. */
import capacitor from '../capacitor.config.ts'
import { insertBefore, replaceOnce } from './phone-edits.ts'

/** The permissions that plugins ask the user for, but don't declare themselves. */
const permissions = [
  'CAMERA',
  'RECORD_AUDIO',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'POST_NOTIFICATIONS',
]

/** Without these lines the store would offer the app only to devices that have all of it. */
const optionalHardware = ['camera', 'camera.autofocus', 'microphone', 'location']

const applicationAttributes = {
  allowBackup: 'false',
  // Since Android 12 the rules decide, also when a new phone is set up from the old one.
  fullBackupContent: 'false',
  dataExtractionRules: '@xml/data_extraction_rules',
  usesCleartextTraffic: 'false',
  // Android 16 would otherwise end a library's screen, such as the checkout, before that can ask the user.
  enableOnBackInvokedCallback: 'false',
}

const name = 'npm run phone'
const block = (lines: string[]) => [`<!-- ${name} -->`, ...lines, `<!-- end of ${name} -->`]
const earlierBlocks = new RegExp(`\\n[ \\t]*<!-- ${name} -->[^]*?<!-- end of ${name} -->`, 'g')

/** `link` is the address of a shared watchlist. */
export function editManifest(manifest: string, link: URL) {
  let text = manifest.replace(earlierBlocks, '')
  if (!text.includes('xmlns:tools='))
    text = replaceOnce(text, '<manifest', '<manifest xmlns:tools="http://schemas.android.com/tools"')
  text = text.replace(/<application\b[^>]*/, withAttributes)
  text = insertBefore(text, '</activity>', '            ', [
    ...block([
      '<intent-filter android:autoVerify="true">',
      '    <action android:name="android.intent.action.VIEW" />',
      '    <category android:name="android.intent.category.DEFAULT" />',
      '    <category android:name="android.intent.category.BROWSABLE" />',
      `    <data android:scheme="https" android:host="${link.hostname}" android:path="${link.pathname}" />`,
      '</intent-filter>',
    ]),
  ])
  text = insertBefore(text, '</application>', '        ', [
    ...block([
      '<meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@drawable/logo" />',
    ]),
  ])
  return insertBefore(text, '</manifest>', '    ', [
    ...block([
      ...permissions.map((each) => `<uses-permission android:name="android.permission.${each}" />`),
      // The analytics would read the advertising id, which nobody uses and the store asks about.
      '<uses-permission android:name="com.google.android.gms.permission.AD_ID" tools:node="remove" />',
      ...optionalHardware.map(
        (each) => `<uses-feature android:name="android.hardware.${each}" android:required="false" />`,
      ),
      // Other apps are invisible to an app that doesn't name what it wants of them.
      '<queries>',
      '    <intent><action android:name="android.speech.RecognitionService" /></intent>',
      '    <intent><action android:name="android.intent.action.VIEW" /><data android:scheme="upi" /></intent>',
      '</queries>',
    ]),
  ])
}

function withAttributes(application: string) {
  const names = Object.keys(applicationAttributes).map((each) => `android:${each}`)
  // A library's manifest may say otherwise, which would stop the build.
  const attributes = { ...applicationAttributes, 'tools:replace': names.join() }
  return Object.entries(attributes).reduce((text, [key, value]) => {
    const attribute = key.includes(':') ? key : `android:${key}`
    const kept = text.replace(new RegExp(`\\s+${attribute}="[^"]*"`), '')
    return `${kept}\n        ${attribute}="${value}"`
  }, application)
}

export const activity = `java/${capacitor.appId.replaceAll('.', '/')}/MainActivity.java`

/** `MainActivity` may have got code of its own. */
export function editActivity(java: string) {
  if (java.includes('AppActivity')) return java
  const imported = replaceOnce(java, 'import com.getcapacitor.BridgeActivity;', imports)
  return replaceOnce(imported, 'extends BridgeActivity', 'extends AppActivity') + appActivity
}

const imports = `import android.content.Intent;
import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;`

const appActivity = `
class AppActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedState) {
        // Android keeps the notification or link that once started the app. It must not be opened again.
        boolean isFromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (savedState != null || isFromHistory) setIntent(new Intent(Intent.ACTION_MAIN));
        super.onCreate(savedState);
        // The page leaves the space of the system's bars free. Android 14 and older would leave it free as well.
        EdgeToEdge.enable(this);
    }
}
`

/** The crash reports' plugin stops the app at its start when the build lacks its Gradle plugin. */
const crashlytics = "classpath 'com.google.firebase:firebase-crashlytics-gradle:3.0.6'"

export const editRootGradle = (text: string) =>
  text.includes('firebase-crashlytics-gradle')
    ? text
    : replaceOnce(text, /(\n *)(classpath 'com.google.gms:google-services:[^']*')/, `$1$2$1${crashlytics}`)

export function editAppGradle(text: string, version: string, build: number) {
  const named = replaceOnce(text, /versionName "[^"]*"/, `versionName "${version}"`)
  const versioned = replaceOnce(named, /versionCode \d+/, `versionCode ${build}`)
  return versioned.includes('com.google.firebase.crashlytics')
    ? versioned
    : replaceOnce(
        versioned,
        /(\n *)(apply plugin: 'com.google.gms.google-services')/,
        "$1$2$1apply plugin: 'com.google.firebase.crashlytics'",
      )
}

/** The scanner for QR codes needs Android 8. */
const oldestAndroid = 26

export const editVariables = (text: string) =>
  Number(/minSdkVersion = (\d+)/.exec(text)?.[1]) > oldestAndroid
    ? text
    : replaceOnce(text, /minSdkVersion = \d+/, `minSdkVersion = ${oldestAndroid}`)

/** Gradle compiles the plugins where npm has put them. */
const databaseSources =
  'node_modules/@capacitor-community/sqlite/android/src/main/java/com/getcapacitor/community/database/sqlite'

const startAndWait = /(myHttpThread\.start\(\);)(\n *while \(myHttpThread\.isAlive\(\)\);)?/
const request = /( *)(httpConn\.setRequestMethod\("GET"\);)(\n *httpConn\.setReadTimeout\(\d+\);)?/
const endOfEntry =
  /( *)\/\/close this ZipEntry\n *(zis\.closeEntry\(\);)\n *(ze = zis\.getNextEntry\(\);)\n( *)\}\n/

/** Edits of plugins' sources, by file. */
export const pluginEdits: Record<string, (source: string) => string> = {
  // All plugins share one thread, and this line would hold it until a download has ended. The answer comes without it.
  [`${databaseSources}/CapacitorSQLitePlugin.java`]: (source) => replaceOnce(source, startAndWait, '$1'),
  // A download that stands still would never end, and no other could begin. An iPhone waits as long.
  [`${databaseSources}/SQLite/UtilsDownloadFromHTTP.java`]: (source) =>
    replaceOnce(source, request, '$1$2\n$1httpConn.setReadTimeout(60000);'),
  // A file in a zip that is no database would be looked at for ever.
  [`${databaseSources}/SQLite/UtilsFile.java`]: (source) => source.replace(endOfEntry, '$4}\n$4$2\n$4$3\n'),
}

const domains = ['root', 'file', 'database', 'sharedpref', 'external']
const excluded = domains.map((domain) => `        <exclude domain="${domain}" />\n`).join('')

export const resources = {
  'xml/data_extraction_rules.xml': `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <cloud-backup>
${excluded}    </cloud-backup>
    <device-transfer>
${excluded}    </device-transfer>
</data-extraction-rules>
`,
  // The letter of the app's icon, in white as Android wants it for notifications.
  'drawable/logo.xml': `<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
    <path android:pathData="M4,4h17L5,20h17" android:strokeColor="#ffffff" android:strokeWidth="3.5"
        android:strokeLineCap="round" android:strokeLineJoin="round" />
</vector>
`,
}
