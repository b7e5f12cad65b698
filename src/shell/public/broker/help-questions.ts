import { HttpService } from '@/core/http'
import { contentFolder } from '../../initialize/content-files'
import { recordsOf } from '../../menu/records-of'

export interface HelpQuestion {
  ID: string | number
  question: string
  answer?: string
  /** The address of a video, or "". */
  video?: string
  /** The label of a button that opens `url`. */
  queButton?: string
  url?: string
}

/** The questions that clients ask most, from the broker's content server. Rejects when they cannot be loaded. */
export async function loadHelpQuestions() {
  const file = await HttpService.getWithOutHeader<{ NeedHelp?: unknown } | null>(
    `${contentFolder()}/helpQuestion.json`,
  )
  if (!Array.isArray(file?.NeedHelp)) throw new Error('The help file has no questions.')
  return recordsOf<HelpQuestion>(file.NeedHelp)
}
