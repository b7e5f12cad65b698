import { shiftDate } from '../shift-date'

// App and broker run in one process here. For both it is an ordinary Tuesday morning in India, from which time goes on.

process.env.TZ = 'Asia/Kolkata'

export const passTime = shiftDate(Date.parse('2025-06-10T10:30:00+05:30') - Date.now())
