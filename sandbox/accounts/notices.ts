import { nextNumber } from '../exchange/numbers'

export type Answer = 'ACCEPT' | 'REJECT'

/** Something that a client has to say yes or no to before going on. */
export interface Notice {
  id: string
  title: string
  /** HTML */
  text: string
  /** With one, it has to be ticked first. */
  checkbox: string
  mayReject: boolean
  /** 2 to accept or reject, 1 to accept only, anything else for none. */
  buttons?: number
  acceptLabel: string
  rejectLabel: string
  /** Asked before somebody who rejects is logged off; empty when the client may stay. */
  logOffQuestion: string
  answers: { answer: Answer; at: number }[]
}

export const newNotice = (details: Pick<Notice, 'title' | 'text'> & Partial<Notice>): Notice => ({
  id: nextNumber('notice'),
  checkbox: '',
  mayReject: false,
  acceptLabel: '',
  rejectLabel: '',
  logOffQuestion: '',
  answers: [],
  ...details,
})

/** A rejected one comes back at the next login. */
export const isAnswered = ({ answers }: Notice): boolean => answers.at(-1)?.answer === 'ACCEPT'
