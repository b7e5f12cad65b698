export { default as AccountList } from './account-list.component.vue'
export { SavedAccounts } from './saved-accounts'
