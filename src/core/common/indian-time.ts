// The calendars of ui/ need it too, so it lies below them.
export * from '@/platform/indian-time'
