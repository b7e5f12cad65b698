import { h } from 'vue'

/** Stands in for a main screen that is still to be built. `tab` is its place in the tab bar. */
export const laterTab = (title: string, tab: number) => async () => {
  const { default: Page } = await import('../tabs/coming-tab.page.vue')
  return { default: () => h(Page, { title, tab }) }
}
