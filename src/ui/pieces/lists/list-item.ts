import { defineComponent } from 'vue'

/**
 * Draws one row. What the row reads is noted here and not in the list, so a new price draws one row again instead
 * of all that are in view.
 */
export const ListItem = defineComponent({
  setup:
    (_, { slots }) =>
    () =>
      slots.default?.(),
})
