import type { WebSocket } from 'ws'
import { behaviour } from './behaviour'
import { binaryFrames, textFrames } from './frames'

/** What waits for the rest of its frame, while the network is ragged. */
const waiting = new WeakMap<WebSocket, Buffer>()

/** Packs messages into frames and sends them. */
export function send(socket: WebSocket, texts: readonly string[], records: readonly Buffer[]): void {
  const frames = [
    ...(texts.length ? textFrames(texts, behaviour.compressed) : []),
    ...(records.length ? binaryFrames(records, behaviour.compressed) : []),
  ]
  if (behaviour.ragged || waiting.has(socket)) sendRagged(socket, Buffer.concat(frames))
  else frames.forEach((frame) => socket.send(frame))
}

/** Cuts the stream anywhere, in the middle of a header too, and lets the last piece wait a moment. */
function sendRagged(socket: WebSocket, bytes: Buffer): void {
  let rest = Buffer.concat([waiting.get(socket) ?? Buffer.alloc(0), bytes])
  waiting.delete(socket)
  while (rest.length > 1) {
    const cut = Math.min(rest.length - 1, 1 + Math.floor(Math.random() * 400))
    socket.send(rest.subarray(0, cut))
    rest = rest.subarray(cut)
    if (rest.length < 40) break
  }
  waiting.set(socket, rest)
  setTimeout(() => waiting.get(socket) === rest && flush(socket), 30)
}

/** Sends what a ragged stream still holds back. */
export function flush(socket: WebSocket): void {
  const rest = waiting.get(socket)
  waiting.delete(socket)
  if (rest) socket.send(rest)
}
