import type { Client } from '../../accounts/client'
import { clock } from '../../clock'

interface Announcement {
  at: number
  subject: string
  text: string
  /** Everybody's when missing. */
  userId?: string
}

const kept: Announcement[] = []

/** What the broker has told its clients by hand, beside its daily messages. */
export const announcements = {
  add: (subject: string, text: string, userId?: string): void =>
    void kept.unshift({ at: clock.now(), subject, text, userId }),
  of: ({ userId }: Client): Announcement[] => kept.filter((one) => !one.userId || one.userId === userId),
  clear: (): void => void (kept.length = 0),
}
