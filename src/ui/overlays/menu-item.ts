export interface MenuItem<T> {
  text: string
  value: T
  /** One of `ionicons/icons`. */
  icon?: string
  disabled?: boolean
}
