import type { Overlay } from './opened'

// Hundreds of alerts can go off at once. Of the toasts of a pile, only the latest is on the page; the one before it is
// made when that has closed.

/** So long a toast waits for later ones that would cover it. */
const BURST_MS = 500

type End = Awaited<ReturnType<Overlay['onDidDismiss']>>

/** The toasts of each pile, the latest last. */
const piles = new Map<string, PiledToast[]>()
let turning: ReturnType<typeof setTimeout> | undefined

function showLatest() {
  turning = undefined
  for (const pile of piles.values()) {
    for (const one of pile.slice(0, -1)) one.cover()
    pile.at(-1)?.show()
  }
}
const turnIn = (milliseconds: number) => (turning ??= setTimeout(showLatest, milliseconds))

/** Stands for a toast of a pile, whether that is on the page or not. */
export class PiledToast implements Overlay {
  private element?: Promise<HTMLIonToastElement>
  private resolve!: (end: End) => void
  private readonly gone = new Promise<End>((resolve) => (this.resolve = resolve))

  constructor(
    private readonly pile: string,
    private readonly duration: number,
    private readonly create: () => Promise<HTMLIonToastElement>,
  ) {}

  async present() {
    piles.set(this.pile, [...(piles.get(this.pile) ?? []), this])
    turnIn(BURST_MS)
  }

  show() {
    this.element ??= this.create().then((element) => {
      void element.present()
      void element.onDidDismiss().then((end) => {
        if (end.role === 'covered') return
        this.leave(end)
        turnIn(0)
      })
      return element
    })
  }

  /** One that goes by itself doesn't come back. */
  cover() {
    if (this.duration) return void this.dismiss()
    void this.element?.then((element) => {
      element.style.display = 'none'
      void element.dismiss(undefined, 'covered')
    })
    this.element = undefined
  }

  async dismiss(data?: unknown, role?: string) {
    if (this.element) return (await this.element).dismiss(data, role)
    this.leave({ data, role })
    return true
  }

  onDidDismiss() {
    return this.gone
  }

  private leave(end: End) {
    piles.set(
      this.pile,
      piles.get(this.pile)!.filter((one) => one !== this),
    )
    this.resolve(end)
  }
}

/** For the end of a session: what waits in the piles was meant for its client. */
export function closePiles() {
  for (const one of [...piles.values()].flat()) void one.dismiss(undefined, 'session')
}
