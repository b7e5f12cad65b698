/** What the Xcode project needs beyond what Capacitor generates: edits of its texts, and files of its own. */
import capacitor from '../capacitor.config.ts'
import { insertBefore, replaceOnce } from './phone-edits.ts'

type Values = Record<string, string | string[]>

/** The system shows these when it asks the user, and ends an app that lacks one of them. */
const position = 'Your position is sent to the broker with your logins and orders.'
export const info: Values = {
  NSCameraUsageDescription: 'The camera scans QR codes and takes your profile picture.',
  NSPhotoLibraryUsageDescription: 'You can choose your profile picture from your photos.',
  NSPhotoLibraryAddUsageDescription: 'Pictures that you save go into your photos.',
  NSFaceIDUsageDescription: 'You can log in with your face instead of a password.',
  NSMicrophoneUsageDescription: 'You can say what you search for.',
  NSSpeechRecognitionUsageDescription: 'What you say is turned into a search text.',
  NSLocationWhenInUseUsageDescription: position,
  // The position plugin could also work in the background, so the store asks for this text; nobody ever sees it.
  NSLocationAlwaysAndWhenInUseUsageDescription: position,
  // The checkout offers only those UPI apps that it may look for.
  LSApplicationQueriesSchemes: capacitor.cordova.preferences.AllowedSchemes.split(','),
}

/** Xcode turns "development" into "production" when it exports the app for the store. */
export const entitlements = (link: URL): Values => ({
  'aps-environment': 'development',
  'com.apple.developer.associated-domains': [`applinks:${link.hostname}`],
})

export const emptyPlist = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
</dict>
</plist>
`

/** Sets values of a property list. Xcode drops comments, so earlier values are found by their keys. */
export function editPlist(plist: string, values: Values) {
  const others = Object.keys(values).reduce(
    (text, key) =>
      text.replace(
        new RegExp(`\\n[ \\t]*<key>${key}</key>\\s*(<string>[^<]*</string>|<array>[^]*?</array>|<\\w+/>)`),
        '',
      ),
    plist,
  )
  const lines = Object.entries(values).flatMap(([key, value]) => [
    `<key>${key}</key>`,
    ...(typeof value === 'string'
      ? [`<string>${value}</string>`]
      : ['<array>', ...value.map((each) => `\t<string>${each}</string>`), '</array>']),
  ])
  return insertBefore(others, '</dict>\n</plist>', '\t', lines)
}

/** A file or folder that Xcode copies into the app. Its ids are ours and must never change. */
export interface Resource {
  name: string
  type: 'text.plist.xml' | 'text.xml' | 'folder'
  id: string
}
export const resources = {
  certificates: { name: 'www', type: 'folder', id: '2A0170000000000000000001' },
  privacy: { name: 'PrivacyInfo.xcprivacy', type: 'text.xml', id: '2A0170000000000000000003' },
  firebase: { name: 'GoogleService-Info.plist', type: 'text.plist.xml', id: '2A0170000000000000000005' },
} satisfies Record<string, Resource>

/** Older web views lack too much of what the app's code and style sheets need. */
const oldestIos = '15.4'

export function editProject(project: string, version: string, build: number, files: Resource[]) {
  const text = project
    .replace(/MARKETING_VERSION = [^;]*;/g, `MARKETING_VERSION = ${version};`)
    .replace(/CURRENT_PROJECT_VERSION = [^;]*;/g, `CURRENT_PROJECT_VERSION = ${build};`)
    .replace(/IPHONEOS_DEPLOYMENT_TARGET = ([^;]*);/g, (line, target) =>
      Number(target) < Number(oldestIos) ? `IPHONEOS_DEPLOYMENT_TARGET = ${oldestIos};` : line,
    )
  const signed = withSetting(text, 'CODE_SIGN_ENTITLEMENTS', 'App/App.entitlements')
  // Firebase's analytics don't work without it.
  const linked = withSetting(signed, 'OTHER_LDFLAGS', '"$(inherited) -ObjC"')
  return files.reduce(withResource, linked)
}

function withSetting(project: string, name: string, value: string) {
  if (project.includes(name)) return project
  return replaceOnce(project, /(\n\t*)(INFOPLIST_FILE = App\/Info.plist;)/g, `$1${name} = ${value};$1$2`)
}

function withResource(project: string, { name, type, id }: Resource) {
  if (project.includes(id)) return project
  const use = `${id.slice(0, -1)}${Number(id.at(-1)) + 1} /* ${name} in Resources */`
  const file = `${id} /* ${name} */`
  let text = insertBefore(project, '/* End PBXBuildFile section */', '\t\t', [
    `${use} = {isa = PBXBuildFile; fileRef = ${file}; };`,
  ])
  text = insertBefore(text, '/* End PBXFileReference section */', '\t\t', [
    `${file} = {isa = PBXFileReference; lastKnownFileType = ${type}; path = "${name}"; sourceTree = "<group>"; };`,
  ])
  // The web build is a resource of the same kind: the new one goes beside it, into the group and into the app.
  text = insertBefore(text, '/* public */,', '\t\t\t\t', [`${file},`])
  return insertBefore(text, '/* public in Resources */,', '\t\t\t\t', [`${use},`])
}

/** What the push plugin must be told, and the app's data, which stays out of the phone's backups. */
export function editAppDelegate(swift: string) {
  if (swift.includes('didRegisterForRemoteNotificationsWithDeviceToken')) return swift
  const started = replaceOnce(
    swift,
    /( *)\/\/ Override point for customization after application launch\./,
    noBackup.trimEnd(),
  )
  return started.replace(/\}\s*$/, `${pushEvents}}\n`)
}

const noBackup = `        // The app's data stays on this phone: it is left out of backups.
        for folder in [FileManager.SearchPathDirectory.documentDirectory, .libraryDirectory] {
            guard var url = FileManager.default.urls(for: folder, in: .userDomainMask).first else { continue }
            var values = URLResourceValues()
            values.isExcludedFromBackup = true
            try? url.setResourceValues(values)
        }
`

const pushEvents = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }

    func application(_ application: UIApplication, didReceiveRemoteNotification userInfo: [AnyHashable: Any],
                     fetchCompletionHandler completionHandler: @escaping (UIBackgroundFetchResult) -> Void) {
        NotificationCenter.default.post(name: Notification.Name("didReceiveRemoteNotification"),
                                        object: completionHandler, userInfo: userInfo)
    }
`

/** Capacitor for iPhones takes calls from every frame, so that an outside page could act as the app. */
export function editSceneDelegate(swift: string) {
  if (swift.includes('AppViewController')) return swift
  const imported = replaceOnce(swift, 'import Capacitor', 'import Capacitor\nimport WebKit')
  return replaceOnce(imported, 'CAPBridgeViewController', 'AppViewController') + ownPageOnly
}

const ownPageOnly = `
/// Only the app's own page can call the phone, not the pages of others that it shows in frames.
class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        let controller = webView?.configuration.userContentController
        controller?.removeScriptMessageHandler(forName: "bridge")
        controller?.add(MainFrameHandler(), name: "bridge")
    }
}

class MainFrameHandler: NSObject, WKScriptMessageHandler {
    func userContentController(_ userContentController: WKUserContentController, didReceive message: WKScriptMessage) {
        guard message.frameInfo.isMainFrame else { return }
        // Capacitor's own handler is also the web view's navigation delegate.
        let capacitor = message.webView?.navigationDelegate as? WKScriptMessageHandler
        capacitor?.userContentController(userContentController, didReceive: message)
    }
}
`

/**
 * Capacitor makes the pinning plugin look for its certificates in a bundle that only packages with resources have: the
 * name would not compile, and the certificates lie in the app itself.
 */
export const pinningSource = 'CordovaPluginAdvancedHttp/SM_AFSecurityPolicy.m'
export const editPinning = (source: string) =>
  source.replace('SWIFTPM_MODULE_BUNDLE', '[NSBundle mainBundle]')

const decimalsFirst =
  /((?: else if let value = value as\? (?:Double|Float) \{[^}]*\})*)( else if let value = value as\? Int64 \{[^}]*\})/

/** Edits of plugins' sources, by file. Xcode compiles the plugins where npm has put them. */
export const pluginEdits: Record<string, (source: string) => string> = {
  // Every number would be bound as a decimal: a text column would get "5.0", and no look-up would find its "5".
  'node_modules/@capacitor-community/sqlite/ios/Plugin/Utils/UtilsBinding.swift': (source) =>
    replaceOnce(source, decimalsFirst, '$2$1'),
}

/** The store wants the reasons for which an app, its plugins included, uses certain services of the system. */
const reasons = { UserDefaults: 'CA92.1', FileTimestamp: 'C617.1' }
export const privacy = emptyPlist.replace(
  '</dict>',
  `	<key>NSPrivacyAccessedAPITypes</key>
	<array>
${Object.entries(reasons)
  .map(
    ([service, reason]) => `		<dict>
			<key>NSPrivacyAccessedAPIType</key>
			<string>NSPrivacyAccessedAPICategory${service}</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>
			<array>
				<string>${reason}</string>
			</array>
		</dict>`,
  )
  .join('\n')}
	</array>
</dict>`,
)
