import { Screen, Widget } from '@/core/screen'
import { g } from '@/core/state'
import { back, go } from '@/ui/stack'

export const log: string[] = []

export interface ProbeParams {
  label?: string
  /** How many presses of the back key the screen consumes. */
  keepsBack?: number
  scrip?: object
}

/** A screen that logs its lifecycle events. */
export class Probe extends Screen<ProbeParams> {
  readonly label = this.params.label ?? 'probe'
  keepsBack = this.params.keepsBack ?? 0
  ticks = 0
  heard = 0
  part = false
  sheet = false
  stop?: 'top' | 'middle'
  top = 0

  onCreate() {
    log.push(`${this.label} create`)
    this.listen('SCREEN', this.hear)
  }
  onWillEnter() {
    log.push(`${this.label} willEnter`)
    this.every(50, this.tick)
    this.listen('VISIT', this.hear)
  }
  onDidEnter() {
    log.push(`${this.label} didEnter`)
  }
  onWillLeave() {
    log.push(`${this.label} willLeave`)
  }
  onDestroy() {
    log.push(`${this.label} destroy`)
  }
  onBack() {
    if (!this.keepsBack) return false
    log.push(`${this.label} back`)
    this.keepsBack--
    return true
  }

  hear() {
    this.heard++
  }
  tick() {
    this.ticks++
  }
  async fail() {
    await Promise.resolve()
    throw new Error('a broken method')
  }
  open(label: string) {
    go('probe', { label })
  }
  close() {
    back()
  }
}

export interface PartProps {
  label: string
}
export interface PartEvents {
  tapped: [label: string]
}

export class Part extends Widget<PartProps, PartEvents> {
  sheet = false

  onCreate() {
    log.push(`${this.props.label} part create`)
  }
  onWillEnter() {
    log.push(`${this.props.label} part willEnter`)
  }
  onWillLeave() {
    log.push(`${this.props.label} part willLeave`)
  }
  onDestroy() {
    log.push(`${this.props.label} part destroy`)
  }
  tap() {
    this.emit('tapped', this.props.label)
  }
}

export const publish = (topic: string) => g.pubsub.publish(topic)
