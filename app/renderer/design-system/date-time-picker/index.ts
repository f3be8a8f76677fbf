// An entry of its own: the calendar and its languages load with the screens that plan something.
export { Calendar } from './calendar.tsx'
export { DateTimePicker } from './date-time-picker.tsx'
