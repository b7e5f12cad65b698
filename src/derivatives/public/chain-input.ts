/** Which options a chain lists. A chain starts afresh when any value changes. */
export interface ChainSource {
  /** The options' symbol. */
  symbol: string
  /** The mapped id of one derivatives segment; symbols and tokens repeat across exchanges. */
  segment: number
  /** The expiries on offer ("27JUN2024"), or the underlying by which the chain loads them. */
  expiries: readonly string[] | { token: number | string; instrumentName: string }
  /** The expiry to open; the first one if it is not on offer. */
  expiry?: string
  /** The segments that the host may list; by default those whose prices the user may see. */
  viewMask?: number | string
}

export interface ChainProps {
  source: ChainSource
  /** While its tab is hidden the chain loads nothing and takes no quotes. */
  paused?: boolean
  /** Opens on the strikes around the spot price, and adds the others when the list reaches either end. */
  windowed?: boolean
  /** An expiry with only calls or only puts shows no rows. */
  needsBothSides?: boolean
  /** Turns picking on: the contracts whose boxes are ticked, each as `keyOfRow` writes it. */
  picked?: readonly string[]
  /** Picking: the boxes that are not ticked are disabled. */
  locked?: boolean
}
