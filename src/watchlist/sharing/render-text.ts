import type { RenderText } from './pdf'

/** The font size in pixels at which text is rendered: enough to be sharp in print. */
const scale = 48

/** Renders a text with the phone's own fonts, which cover the Indian scripts and the rupee sign. */
export const renderText: RenderText = (text, colour) => {
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  const font = `${scale}px Helvetica, Arial, sans-serif`
  context.font = font
  const { width, actualBoundingBoxAscent, actualBoundingBoxDescent } = context.measureText(text)
  const ascent = Math.ceil(Math.max(actualBoundingBoxAscent, scale))
  const descent = Math.ceil(Math.max(actualBoundingBoxDescent, scale / 4))
  canvas.width = Math.ceil(width) + 2
  canvas.height = ascent + descent
  // Resizing a canvas resets its font.
  context.font = font
  context.fillStyle = `rgb(${colour.join()})`
  context.fillText(text, 1, ascent)
  return {
    png: canvas.toDataURL('image/png'),
    width: canvas.width / scale,
    height: canvas.height / scale,
    descent: descent / scale,
  }
}
