const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const padded = (value: number) => String(value).padStart(2, '0')

const parts: Record<string, (date: Date) => string> = {
  yyyy: (date) => String(date.getFullYear()),
  yy: (date) => padded(date.getFullYear() % 100),
  MMM: (date) => months[date.getMonth()] ?? '',
  MM: (date) => padded(date.getMonth() + 1),
  dd: (date) => padded(date.getDate()),
  HH: (date) => padded(date.getHours()),
  hh: (date) => padded(date.getHours() % 12 || 12),
  mm: (date) => padded(date.getMinutes()),
  ss: (date) => padded(date.getSeconds()),
  a: (date) => (date.getHours() < 12 ? 'AM' : 'PM'),
}
const names = /yyyy|yy|MMM|MM|dd|HH|hh|mm|ss|a/g

/** Local time by a pattern: "dd/MMM/yyyy HH:mm:ss" gives "05/Mar/2024 14:07:09". */
export const dateFormatter = {
  format: (date: Date, pattern: string) => pattern.replace(names, (name) => parts[name]?.(date) ?? name),
}
