/*
 * Registers the screens of the settings area by name, each with a loader that imports its page
 * only when the loader runs. The declaration merged into the stack's `Screens` ties the same names
 * to the types of their parameters, so a name has to be spelled alike in both places. The calls
 * run as a side effect of importing the module.
 */
import { handover } from '@/core/browser'
import type { Contact } from '@/core/settings.types'
import { route, type NoParams } from '@/ui/stack'

/**
 * Exists for the type checker alone and leaves nothing at run time, so an entry here without a
 * `route` call compiles but opens no page.
 */
declare module '@/ui/stack/routes' {
  interface Screens {
    settings: NoParams
    'push-notifications': NoParams
    links: NoParams
    profile: NoParams
    needhelp: NoParams
    'branch-list': { contactUs?: Contact[] }
    'addendum-and-notice': NoParams
    'addendum-and-notice-summary': NoParams
    'api-tester': NoParams
    diagnostics: NoParams
    menuhamburger: NoParams
    'iframe-container': { url?: string; menuName?: string }
    invitefriends: NoParams
    'uatenvionment-setting': NoParams
  }
}

route('settings', () => import('./settings/settings.page.vue'))
route('push-notifications', () => import('./push-topics/push-notifications.page.vue'))
route('links', () => import('./links/links.page.vue'))
route('profile', () => import('./profile/profile.page.vue'))
route('needhelp', () => import('./help/needhelp.page.vue'))
route('branch-list', () => import('./branches/branch-list.page.vue'))
route('addendum-and-notice', () => import('./notices/addendum-and-notice.page.vue'))
route('addendum-and-notice-summary', () => import('./notices/addendum-and-notice-summary.page.vue'))
route('api-tester', () => import('./developer/testing-api.page.vue'))
route('diagnostics', () => import('./developer/system-info.page.vue'))
route('iframe-container', () => import('./iframe-container/iframe-container.page.vue'))
route('menuhamburger', () => import('./menu-header/menuhamburger.page.vue'))
// `announceComingScreens` also lists this name, and would give it a plain page if it were not
// registered before that runs.
route('invitefriends', () => import('./invitation/invitefriends.page.vue'))
route('uatenvionment-setting', () => import('./developer/uatenvionment-setting.page.vue'))

/** Takes the index of the question to scroll to. */
export const needHelpScreen = handover<'needhelp', number>('needhelp')
