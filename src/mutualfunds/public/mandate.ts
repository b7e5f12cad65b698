/** What the mandate component is opened with: "RM" registers a mandate, "VR" shows the mandate report. */
export interface MandateScreenFilter {
  filter: 'RM' | 'VR'
  /**
   * The host. Those of "FUNDMAIN" and "MFDB" (the funds home and the page of the mandates) confirm a registration
   * themselves; for the order entry the component does. "MFDB" always begins with the report.
   */
  page?: 'FUNDMAIN' | 'MFDB' | 'MFOE'
}

/** Emitted when the component closes after a registration. It emits nothing when the user closes it. */
export interface MandateMessage {
  isMandateRegCompleted: boolean
}
