import type { TextPicture } from './pdf'

/** So many points for each unit of the size: sharp in print. */
const scale = 48

/** A text in the phone's own letters, which know every script and the sign of the rupee. */
export function drawnText(text: string): TextPicture {
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d', { willReadFrequently: true })!
  const font = `${scale}px Helvetica, Arial, sans-serif`
  pen.font = font
  const { width, actualBoundingBoxAscent, actualBoundingBoxDescent } = pen.measureText(text)
  const above = Math.ceil(Math.max(actualBoundingBoxAscent, scale))
  const below = Math.ceil(Math.max(actualBoundingBoxDescent, scale / 4))
  canvas.width = Math.ceil(width) + 2
  canvas.height = above + below
  // A new size forgets the font.
  pen.font = font
  pen.fillText(text, 1, above)
  const { data } = pen.getImageData(0, 0, canvas.width, canvas.height)
  return {
    width: canvas.width,
    height: canvas.height,
    coverage: new Uint8Array(data.filter((_, at) => at % 4 === 3)),
    wide: canvas.width / scale,
    high: canvas.height / scale,
    below: below / scale,
  }
}
