import { strToU8, zlibSync } from 'fflate'

/** Red, green and blue, each from 0 to 1. */
export type Colour = readonly [number, number, number]
const black: Colour = [0, 0, 0]

/** A text as its shape: how much of the colour each point takes, from 0 to 255, in rows from the top. */
export interface TextPicture {
  width: number
  height: number
  coverage: Uint8Array
  /** How large it is on the page, for a size of 1, and how far it reaches below the line. */
  wide: number
  high: number
  below: number
}
/** Draws what the built-in font lacks. */
export type DrawText = (text: string) => TextPicture

const number = (value: number) => String(Number(value.toFixed(3)))
const numbers = (...values: number[]) => values.map(number).join(' ')
const hex = (text: string) =>
  Array.from(text, (_, at) => text.charCodeAt(at).toString(16).padStart(4, '0')).join('')

/** What every reader's own Helvetica has: Latin letters and signs, one byte each. */
const isLatin = (text: string) => /^[\x20-\x7e\xa0-\xff]*$/.test(text)
const literal = (text: string) => `(${text.replace(/[\\()]/g, '\\$&')})`

/** Writes a PDF file. Lengths are points, counted from the lower left corner of a page. */
export class PdfWriter {
  private readonly objects: Uint8Array[] = []
  private readonly pages: { content: string; pictures: number[] }[] = []

  constructor(
    private readonly width: number,
    private readonly height: number,
    private readonly draw: DrawText,
  ) {}

  private get page() {
    return this.pages.at(-1)!
  }

  addPage() {
    this.pages.push({ content: '', pictures: [] })
  }

  /** The size, or as much less as the text needs to stay within a width. A capital is some 0.72 of its size wide. */
  fitting(text: string, size: number, width: number) {
    return Math.min(size, width / (isLatin(text) ? 0.72 * text.length : this.draw(text).wide))
  }

  text(text: string, x: number, y: number, size: number, colour = black) {
    if (isLatin(text))
      this.page.content += `BT ${numbers(...colour)} rg /F ${size} Tf ${numbers(x, y)} Td ${literal(text)} Tj ET\n`
    else this.picture(text, x, y, size, colour)
  }

  /** Whoever searches or copies finds the text itself. */
  private picture(text: string, x: number, y: number, size: number, colour: Colour) {
    const { width, height, coverage, wide, high, below } = this.draw(text)
    const gray = `/Type /XObject /Subtype /Image /BitsPerComponent 8`
    const mask = this.stream(`${gray} /Width ${width} /Height ${height} /ColorSpace /DeviceGray`, coverage)
    const dot = Uint8Array.from(colour, (part) => Math.round(part * 255))
    const id = this.stream(`${gray} /Width 1 /Height 1 /ColorSpace /DeviceRGB /SMask ${mask} 0 R`, dot)
    this.page.pictures.push(id)
    const place = numbers(wide * size, 0, 0, high * size, x, y - below * size)
    this.page.content += `/Span << /ActualText <feff${hex(text)}> >> BDC q ${place} cm /P${id} Do Q EMC\n`
  }

  line(x1: number, x2: number, y: number, thickness: number, colour: Colour) {
    this.page.content += `q /Pale gs ${numbers(...colour)} RG ${thickness} w ${numbers(x1, y)} m ${numbers(x2, y)} l S Q\n`
  }

  /** The number by which others name it. */
  private add(...parts: (string | Uint8Array)[]) {
    this.objects.push(joined(parts))
    return this.objects.length
  }

  private stream(dictionary: string, data: Uint8Array) {
    const packed = zlibSync(data)
    return this.add(
      `<< ${dictionary} /Filter /FlateDecode /Length ${packed.length} >>\nstream\n`,
      packed,
      '\nendstream',
    )
  }

  /** The finished file. */
  bytes(): Uint8Array<ArrayBuffer> {
    const font = this.add('<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>')
    const pale = this.add('<< /Type /ExtGState /CA 0.75 >>')
    const contents = this.pages.map(({ content }) => this.stream('', latin(content)))
    const tree = this.objects.length + this.pages.length + 1
    const pages = this.pages.map(({ pictures }, at) =>
      this.add(
        `<< /Type /Page /Parent ${tree} 0 R /MediaBox [0 0 ${this.width} ${this.height}] /Contents ${contents[at]} 0 R`,
        ` /Resources << /Font << /F ${font} 0 R >> /ExtGState << /Pale ${pale} 0 R >>`,
        ` /XObject << ${pictures.map((id) => `/P${id} ${id} 0 R`).join(' ')} >> >> >>`,
      ),
    )
    this.add(`<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((id) => `${id} 0 R`).join(' ')}] >>`)
    const root = this.add(`<< /Type /Catalog /Pages ${tree} 0 R >>`)
    return this.file(root)
  }

  private file(root: number) {
    const parts: (string | Uint8Array)[] = ['%PDF-1.7\n%\xe2\xe3\xcf\xd3\n']
    let length = parts[0]!.length
    const places = this.objects.map((object, at) => {
      const place = length
      const whole = joined([`${at + 1} 0 obj\n`, object, '\nendobj\n'])
      parts.push(whole)
      length += whole.length
      return `${String(place).padStart(10, '0')} 00000 n \n`
    })
    const size = this.objects.length + 1
    parts.push(`xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`)
    parts.push(`trailer\n<< /Size ${size} /Root ${root} 0 R >>\nstartxref\n${length}\n%%EOF\n`)
    return joined(parts)
  }
}

const latin = (text: string) => strToU8(text, true)

function joined(parts: readonly (string | Uint8Array)[]) {
  const pieces = parts.map((part) => (typeof part === 'string' ? latin(part) : part))
  const whole = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const piece of pieces) {
    whole.set(piece, at)
    at += piece.length
  }
  return whole
}
