import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import capacitor from '../capacitor.config.ts'
import { dependencies } from '../package.json'
import { upiSchemes } from '../src/platform/browser.ts'
import { editActivity, editManifest, pluginEdits } from './phone-android.ts'
import {
  editPlist,
  editProject,
  editSceneDelegate,
  emptyPlist,
  pluginEdits as iosPluginEdits,
} from './phone-ios.ts'

const manifest = `<manifest xmlns:android="http://schemas.android.com/apk/res/android">
    <application
        android:allowBackup="true"
        android:label="@string/app_name">
        <activity android:name=".MainActivity">
        </activity>
    </application>
    <uses-permission android:name="android.permission.INTERNET" />
</manifest>
`

test('the Android manifest is completed in place, however often', () => {
  const first = editManifest(manifest, new URL('https://old.example/redirect'))
  const second = editManifest(first, new URL('https://new.example/redirect'))
  expect(second).toBe(first.replace('old.example', 'new.example'))
  expect(second.match(/allowBackup="\w+"/g)).toEqual(['allowBackup="false"'])
  expect(second).toContain('android:label="@string/app_name"')
  expect(second).toMatch(/CAMERA[^]*<\/manifest>\n$/)
})

test('an Android activity keeps code of its own', () => {
  const own = 'registerPlugin(Own.class);'
  const once = editActivity(
    `import com.getcapacitor.BridgeActivity;\n\npublic class MainActivity extends BridgeActivity { ${own} }\n`,
  )
  expect(once).toContain(`public class MainActivity extends AppActivity { ${own} }`)
  expect(editActivity(once)).toBe(once)
})

test('values of a property list are replaced, and the others are kept', () => {
  const first = editPlist(emptyPlist, { NSCameraUsageDescription: 'Old', Kept: ['a', 'b'] })
  const second = editPlist(first, { NSCameraUsageDescription: 'New' })
  expect(second.match(/<string>.*(?=<)/g)).toEqual(['<string>a', '<string>b', '<string>New'])
  expect(editPlist(second, { NSCameraUsageDescription: 'New' })).toBe(second)
  // Xcode writes empty values in the short form.
  const short = emptyPlist.replace('</dict>', '\t<key>Schemes</key>\n\t<array/>\n</dict>')
  expect(editPlist(short, { Schemes: ['upi'] })).toBe(editPlist(emptyPlist, { Schemes: ['upi'] }))
})

test('an iPhone project made earlier gets the linker flag for Firebase', () => {
  const earlier = '\n\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\tINFOPLIST_FILE = App/Info.plist;'
  const once = editProject(earlier, '2.0.0', 20000, [])
  expect(once).toContain('\n\tOTHER_LDFLAGS = "$(inherited) -ObjC";')
  expect(editProject(once, '2.0.0', 20000, [])).toBe(once)
})

// Capacitor leaves a plugin out of the iPhone app when it has no Swift package, and only warns of other versions.
test('all plugins are made for this version of Capacitor and for both phones', () => {
  const core = dependencies['@capacitor/core']
  expect([dependencies['@capacitor/android'], dependencies['@capacitor/ios']]).toEqual([core, core])
  const read = (...path: string[]) => readFileSync(join('node_modules', ...path), 'utf8')
  const plugins = Object.keys(dependencies).filter(
    (name) => 'capacitor' in JSON.parse(read(name, 'package.json')),
  )
  const unfit = plugins.filter((name) => {
    // An iPhone offers codes out of text messages by itself.
    if (name === 'zolt-text-message') return false
    const hasPackage = existsSync(join('node_modules', name, 'Package.swift'))
    const major =
      hasPackage && /capacitor-swift-pm\.git", from: "(\d+)/.exec(read(name, 'Package.swift'))?.[1]
    return major !== core.split('.')[0] || !existsSync(join('node_modules', name, 'android'))
  })
  expect(plugins.length).toBeGreaterThan(0)
  expect(unfit).toEqual([])
})

// An update of the plugin may change what the edits look for.
test('downloads of a database hold up no other plugin, and end whatever the zip holds', () => {
  for (const [file, change] of Object.entries(pluginEdits)) {
    const once = change(readFileSync(file, 'utf8'))
    expect(once).not.toMatch(/isAlive\(\)|nextEntry\(\);\s*\}\s*\}/i)
    expect(change(once)).toBe(once)
  }
})

test('an iPhone binds whole numbers as such', () => {
  for (const [file, change] of Object.entries(iosPluginEdits)) {
    const once = change(readFileSync(file, 'utf8'))
    expect(once).toMatch(/as\? Int64[^]*as\? Double/)
    expect(change(once)).toBe(once)
  }
})

const scene = `import UIKit
import Capacitor

class SceneDelegate: UIResponder, UIWindowSceneDelegate {
    func scene(_ scene: UIScene, willConnectTo session: UISceneSession, options: UIScene.ConnectionOptions) {
        window?.rootViewController = CAPBridgeViewController()
    }
}
`

// An update of Capacitor may rename what the Swift code looks for. That would let outside pages in again.
test('an iPhone takes calls only from the page of the app', () => {
  const once = editSceneDelegate(scene)
  expect(once).toContain('rootViewController = AppViewController()')
  expect(editSceneDelegate(once)).toBe(once)
  const read = (name: string) =>
    readFileSync(`node_modules/@capacitor/ios/Capacitor/Capacitor/${name}.swift`, 'utf8')
  expect(read('WebViewDelegationHandler')).toContain('handlerName = "bridge"')
  expect(read('CAPBridgeViewController')).toContain('navigationDelegate = delegationHandler')
})

test('payment pages may open the UPI apps that the app knows', () => {
  expect(capacitor.cordova.preferences.AllowedSchemes.split(',')).toEqual(upiSchemes)
})
