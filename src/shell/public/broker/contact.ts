import type { Contact } from '@/core/settings.types'
import { browser } from '@/platform/browser'

/** Opens the phone's dialler or mail app. */
export const openContact = ({ type, value }: Pick<Contact, 'type' | 'value'>) =>
  browser.openOutside(`${type === 'tel' ? 'tel' : 'mailto'}:${value.trim()}`)
