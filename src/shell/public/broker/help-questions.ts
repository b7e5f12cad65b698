import { HttpService } from '@/core/http'
import { record, rows, text, token, type Read } from '@/core/kinds'
import { contentFolder } from '../../initialize/content-files'

const helpQuestion = record({
  ID: token,
  question: text,
  answer: text,
  /** The address of a video, or "". */
  video: text,
  /** The label of a button that opens `url`. */
  queButton: text,
  url: text,
})
export type HelpQuestion = Read<typeof helpQuestion>

/** The questions that clients ask most, from the broker's content server. Rejects when they cannot be loaded. */
export async function loadHelpQuestions() {
  const file = await HttpService.getWithOutHeader<{ NeedHelp?: unknown } | null>(
    `${contentFolder()}/helpQuestion.json`,
  )
  if (!Array.isArray(file?.NeedHelp)) throw new Error('The help file has no questions.')
  return rows(helpQuestion)(file.NeedHelp)
}
