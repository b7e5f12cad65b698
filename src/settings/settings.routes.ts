import { handover } from '@/core/browser'
import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    settings: NoParams
    'push-notifications': NoParams
    links: NoParams
    profile: NoParams
    needhelp: NoParams
    'branch-list': { contactUs?: unknown }
    'addendum-and-notice': NoParams
    'addendum-and-notice-summary': NoParams
    'api-tester': NoParams
    diagnostics: NoParams
    'iframe-container': { url?: string; menuName?: string }
    invitefriends: NoParams
    'uatenvionment-setting': NoParams
  }
}

route('settings', () => import('./settings/settings.page.vue'))
route('push-notifications', () => import('./push-topics/push-notifications.page.vue'))
route('links', later('Links'))
route('profile', later('Profile'))
route('needhelp', later('Help'))
route('branch-list', later('Branches'))
route('addendum-and-notice', () => import('./notices/addendum-and-notice.page.vue'))
route('addendum-and-notice-summary', () => import('./notices/addendum-and-notice-summary.page.vue'))
route('api-tester', later('API tester'))
route('diagnostics', later('Diagnostics'))
route('iframe-container', () => import('./iframe-container/iframe-container.page.vue'))
route('invitefriends', later('Invite friends'))
route('uatenvionment-setting', later('Server'))

/** Takes the index of the question to scroll to. */
export const needHelpScreen = handover<'needhelp', number>('needhelp')
