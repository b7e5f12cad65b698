import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'

/** Says that a list is the default now, and offers to take that back, as long as the same client is there. */
export function tellOfNewDefault(undo: () => Promise<unknown>) {
  const { User } = g
  toastservice.showWithUndoButton(
    g.isSdkMode ? 'Marked as default watchlist.' : 'This watchlist marked as default watchlist.',
    () => (User === g.User ? undo() : undefined),
    'Undo',
    3000,
  )
}
