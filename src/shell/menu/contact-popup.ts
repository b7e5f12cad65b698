import { BrowserService } from '@/core/browser'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import type { Contact } from '@/core/settings.types'
import { go } from '@/ui/stack'
import type { DynamicMenuItem } from './menu-items'

/** Numbers and addresses of the broker. */
export class ContactPopup extends Model {
  isOpen = false
  contactHdr = ''
  contactUs: Contact[] = []

  /** Also called when the sheet is dismissed by dragging. */
  setOpen(isOpen: boolean) {
    this.isOpen = isOpen
  }

  cancelBrokerPopUp() {
    this.isOpen = false
  }

  showContactBrokerPopUp({ isUrl, menuUrl, openMode, displayName }: DynamicMenuItem) {
    if (isUrl === 1) return BrowserService.openBrowser('Contact Us', menuUrl, openMode)
    this.isOpen = !this.isOpen
    this.contactHdr = displayName
    this.contactUs = settings.contacts.flatMap(entriesOf)
  }

  showBranches() {
    this.isOpen = false
    go('branch-list', { contactUs: this.contactUs })
  }
}

/** Several numbers under one name get a row each: "Call us 1", "Call us 2". */
export function entriesOf({ name, type, value }: Contact): Contact[] {
  if (type !== 'tel' && type !== 'email') return []
  const parts = String(value ?? '')
    .trim()
    .split(',')
  return parts.length === 1
    ? [{ name, type, value }]
    : parts.map((part, i) => ({ name: `${name} ${i + 1}`, type, value: part }))
}
