import { createAnimation, type AnimationBuilder } from '@ionic/vue'
import { phoneKind } from '@/platform/runtime'
import { hasOpenOverlay } from '@/ui/overlays/presented'
import { change, current, depth, enqueue, isMoving, stackBelow } from './moves'

let swipe = Promise.resolve()
/** Resolves at once unless the client is just swiping back. */
export const swipeEnded = () => swipe

/** On iOS, a swipe from the left edge goes back. */
export function letSwipeBack(outlet: HTMLIonRouterOutletElement) {
  if (phoneKind !== 'ios') return
  let end: (complete: boolean) => void
  const canStart = () => depth.value > 1 && !isMoving() && !hasOpenOverlay()
  outlet.swipeHandler = {
    canStart,
    onStart() {
      // Ionic asks when the finger comes down. Until it moves, another screen or a sheet may have come up.
      if (!canStart()) return
      const entering = stackBelow().at(-1)!
      const leaving = current.value!
      const swiped = new Promise<boolean>((resolve) => (end = resolve))
      const drawn = outlet.commit(entering.element!, leaving.element, {
        direction: 'back',
        showGoBack: depth.value > 2,
        progressAnimation: true,
        // Also with reduced motion: without an animation Ionic would never report the end.
        animated: true,
        animationBuilder: pullAway,
      })
      // Queued like any move, so that other moves wait until the gesture ends.
      swipe = enqueue('back', async () => {
        const complete = await swiped
        await drawn
        // The screen may handle the gesture itself, as it may the back key.
        if (complete && !leaving.back()) await change(stackBelow(), 'back', () => Promise.resolve())
        else entering.hide()
      })
    },
    onEnd: (complete) => end(complete),
  }
  outlet.swipeGesture = true
}

const pullAway: AnimationBuilder = (_, { enteringEl, leavingEl }) =>
  createAnimation()
    .duration(300)
    .easing('cubic-bezier(0.32,0.72,0,1)')
    .addAnimation([
      createAnimation()
        .addElement(enteringEl as HTMLElement)
        .beforeRemoveClass('ion-page-invisible')
        .fromTo('transform', 'translateX(-30%)', 'translateX(0)'),
      createAnimation()
        .addElement(leavingEl as HTMLElement)
        .fromTo('transform', 'translateX(0)', 'translateX(100%)'),
    ])
