import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import type { Numeric } from '../figures/numbers'

/** How outside pages are told the app's theme: "D" for dark, "L" for light. */
export const themeLetter = () => (g.defaultTheme.trim().toUpperCase() === 'DARK' ? 'D' : 'L')

export type Placeholders = [placeholder: string, value: Numeric | undefined][]

/** What any of the broker's links may ask for. */
export const userPlaceholders = (): Placeholders => [
  [c.C_S_LINK_UID, g.User.userId],
  [c.C_S_LINK_SESSION, g.User.OCToken],
  [c.C_S_LINK_GROUPID, g.User.groupId],
  [c.C_S_LINK_THEME, themeLetter()],
  [c.C_S_LINK_PRODUCTNAME, 'ZOLT2'],
]

/** Values go in as they are: the query may yet be encoded as a whole, and the broker's pages unescape nothing in it. */
export const filledIn = (template: string, values: Placeholders) =>
  values.reduce(
    (text, [placeholder, value]) => text.replace(placeholder, () => String(value ?? '')),
    template,
  )
