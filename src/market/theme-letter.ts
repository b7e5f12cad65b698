import { g } from '@/core/state'

/** How outside pages are told the app's theme: "D" for dark, "L" for light. */
export const themeLetter = () => (g.defaultTheme.trim().toUpperCase() === 'DARK' ? 'D' : 'L')
