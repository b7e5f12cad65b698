import { GState, jsPDF } from 'jspdf'

/** Red, green and blue, each from 0 to 255. */
export type Colour = readonly [number, number, number]
const black: Colour = [0, 0, 0]

/** A text rendered as an image. */
interface TextImage {
  /** A data URL. jsPDF keeps the transparency of a PNG, but not that of raw pixels. */
  png: string
  /** Its extent on the page at font size 1; `descent` is the part below the baseline. */
  width: number
  height: number
  descent: number
}
/** Renders a text that the PDF's built-in font can't show. */
export type RenderText = (text: string, colour: Colour) => TextImage

/** The built-in Helvetica has only Latin-1. */
const isLatin = (text: string) => /^[\x20-\x7e\xa0-\xff]*$/.test(text)
const utf16Hex = (text: string) =>
  text.replace(/[^]/g, (unit) => unit.charCodeAt(0).toString(16).padStart(4, '0'))

/** A PDF with text in any script. Lengths are points, counted from the lower left corner of a page. */
export class PdfDocument {
  private readonly pdf: jsPDF

  constructor(
    width: number,
    private readonly height: number,
    private readonly render: RenderText,
  ) {
    const orientation = width > height ? 'landscape' : 'portrait'
    this.pdf = new jsPDF({
      unit: 'pt',
      format: [width, height],
      orientation,
      compress: true,
      putOnlyUsedFonts: true,
    })
  }

  addPage() {
    this.pdf.addPage()
  }

  /** The largest font size, up to `size`, at which the text fits the width. */
  fittingSize(text: string, size: number, width: number) {
    const unitWidth = isLatin(text) ? this.pdf.getStringUnitWidth(text) : this.render(text, black).width
    return Math.min(size, width / unitWidth)
  }

  text(text: string, x: number, y: number, size: number, colour = black) {
    const baseline = this.height - y
    if (isLatin(text)) {
      this.pdf
        .setFontSize(size)
        .setTextColor(...colour)
        .text(text, x, baseline)
      return
    }
    const { png, width, height, descent } = this.render(text, colour)
    // The image is tagged with its text for search and screen readers. jsPDF has no public call for that.
    const raw = this.pdf.internal as unknown as { write(operators: string): void }
    raw.write(`/Span << /ActualText <feff${utf16Hex(text)}> >> BDC`)
    this.pdf.addImage(png, 'PNG', x, baseline - (height - descent) * size, width * size, height * size)
    raw.write('EMC')
  }

  horizontalLine(x1: number, x2: number, y: number, thickness: number, colour: Colour, opacity: number) {
    this.pdf.saveGraphicsState().setGState(new GState({ 'stroke-opacity': opacity }))
    this.pdf
      .setDrawColor(...colour)
      .setLineWidth(thickness)
      .line(x1, this.height - y, x2, this.height - y)
      .restoreGraphicsState()
  }

  bytes() {
    return new Uint8Array(this.pdf.output('arraybuffer'))
  }
}
