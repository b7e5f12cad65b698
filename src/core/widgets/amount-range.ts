/** Whether a range of amounts can hold nothing. An empty limit, or 0, is none. */
export const isUpsideDown = ({ min, max }: { min?: string; max?: string } = {}) =>
  Number(max) > 0 && Number(min) > Number(max)
