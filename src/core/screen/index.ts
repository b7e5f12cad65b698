export { faults, reportOnce, safely, silenceReportedFaults, type Fault } from './guard'
export { Model } from './model'
export type { Hooks } from './view-model'
export { make, Screen, useScreen, useWidget, Widget } from './screen'
