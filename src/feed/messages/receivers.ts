import { safely } from '@/core/screen/guard'

type Receiver<Event> = (event: Event) => unknown

export interface EventStream<Event> {
  /** Whoever subscribes takes the place of the receiver before; the answer ends the subscription. */
  subscribe(receiver: Receiver<Event>): () => void
}

/** Hands events to one receiver at a time. */
export class SingleReceiver<Event> implements EventStream<Event> {
  private receiver?: Receiver<Event>

  subscribe(receiver: Receiver<Event>) {
    // A function of its own: the same receiver may come twice.
    const mine: Receiver<Event> = (event) => receiver(event)
    this.receiver = mine
    return () => {
      // The next screen may have subscribed before this one has ended.
      if (this.receiver === mine) this.receiver = undefined
    }
  }

  next(event: Event) {
    safely('SocketIoServiceService', 'receiver', undefined, () => void this.receiver?.(event))
  }
}
