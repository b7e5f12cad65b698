import { clsConstants as c } from '@/core/constants'
import { binaryMark } from '../parser/binary-touchlines'

const headerLength = 6

/** The messages of a frame's body. */
export const messagesOf = (body: string) =>
  body.includes(binaryMark) ? binaryMessages(body) : textMessages(body)

function textMessages(text: string) {
  const end = text.indexOf(c.C_S_CHAR0)
  return (end < 0 ? text : text.slice(0, end)).split(c.C_S_CHAR2).filter(Boolean)
}

/** Bytes can't be told from delimiters: here each message has its length in front, as frames have. */
function binaryMessages(text: string) {
  const messages: string[] = []
  for (let at = 0; at + headerLength < text.length;) {
    const length = Number(text.slice(at + 1, at + headerLength))
    if (!(length > 0)) break
    at += headerLength
    messages.push(text.slice(at, at + length))
    at += length
  }
  return messages
}
