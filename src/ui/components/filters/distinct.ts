/** The options of a filter section from the rows' values: each once, in their own order, and no blank one. */
export const distinct = (values: readonly (string | undefined)[]) =>
  [...new Set(values)].filter((value): value is string => Boolean(value))
