/*
 * Lists the notices a client still has to answer, takes the answers and sums them up. The three
 * routes work on the one list that `secured` hands them: the second adds to a notice's answers,
 * and the other two read them. Whether a notice still has to be shown is left to `isAnswered`.
 */
import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import { isAnswered, type Answer, type Notice } from '../../accounts/notices'
import { clock, stamp } from '../../clock'
import { Refusal } from '../../http/router'
import { fieldsOf, secured, success, textOf } from '../gateway'

/**
 * A button count of the notice's own goes first; without one, a notice that may be rejected gets 2
 * and any other gets 1.
 */
const row = (notice: Notice) => {
  const { id, title, text, checkbox, mayReject, logOffQuestion } = notice
  return {
    notice_id: id,
    notice_title: title,
    notice_desc: text,
    show_checkbox: checkbox ? 1 : 0,
    checkbox_label: checkbox,
    ActionBtns: notice.buttons ?? (mayReject ? 2 : 1),
    AcceptBtnLabel: notice.acceptLabel,
    RejectBtnLabel: notice.rejectLabel,
    action_on_reject: logOffQuestion ? 1 : 0,
    log_off_message: logOffQuestion,
  }
}

const words: Record<Answer, string> = { ACCEPT: 'Accepted', REJECT: 'Rejected' }

export const routes = [
  secured('GET', `${NONTRANSACTIONAL}v1/addendumAndNotices`, (_call, { notices }) =>
    success(notices.filter((notice) => !isAnswered(notice)).map(row)),
  ),
  secured('POST', `${NONTRANSACTIONAL}v1/addendumAndNotice`, ({ body }, { notices }) => {
    const { notice_id, accept_or_reject_action } = fieldsOf(body)
    const notice = notices.find(({ id }) => id === textOf(notice_id))
    if (!notice) throw new Refusal(404, 'There is no such notice')
    // Answers are added and not replaced, because the summary tells them all and takes the last as
    // the present state. Whatever is not exactly 'REJECT', even a missing field, counts as
    // accepted.
    notice.answers.push({
      answer: accept_or_reject_action === 'REJECT' ? 'REJECT' : 'ACCEPT',
      at: clock.now(),
    })
    return success()
  }),
  secured('GET', `${NONTRANSACTIONAL}v1/userAddendumAndNoticesSummary`, (_call, { notices }) =>
    success(
      notices.flatMap(({ title, text, answers }) => {
        const last = answers.at(-1)
        // The empty array makes `flatMap` leave out a notice without answers.
        if (!last) return []
        return {
          notice_title: title,
          notice_desc: text,
          last_action: words[last.answer],
          last_action_date_time: stamp(last.at),
          notice_summary: answers.map(({ answer, at }) => ({
            status: words[answer],
            entered_date: stamp(at),
          })),
        }
      }),
    ),
  ),
]
