/** What the mandate component is opened with: "RM" registers a mandate, "VR" shows the mandate report. */
export interface MandateScreenFilter {
  filter: 'RM' | 'VR'
  /** With "FUNDMAIN" the host confirms a registration, not the component. */
  page?: 'FUNDMAIN'
}

/** Emitted when the component closes after a registration. It emits nothing when the user closes it. */
export interface MandateMessage {
  isMandateRegCompleted: boolean
}
