// An entry of its own: the calendar and its languages load with the screens that plan something.
export { Calendar, type CalendarProps } from './calendar.tsx'
export { DateTimePicker, type DateTimePickerProps } from './date-time-picker.tsx'
export { TimeListBox, type TimeListBoxProps } from './time-list-box.tsx'
