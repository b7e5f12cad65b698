/** How long a hidden page lets its prices wait: it draws no frames. */
const patience = 100

/** Runs `work` before the next frame is drawn, or soon when none is. */
export function beforeNextFrame(work: () => void) {
  let frame = 0
  const run = () => {
    clearTimeout(timer)
    if (frame) cancelAnimationFrame(frame)
    work()
  }
  const timer = setTimeout(run, patience)
  if (typeof requestAnimationFrame === 'function') frame = requestAnimationFrame(run)
}
