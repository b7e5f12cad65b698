/** A detail as `LabelRows` shows it. */
export type Labelled = readonly [label: string, value: string]
