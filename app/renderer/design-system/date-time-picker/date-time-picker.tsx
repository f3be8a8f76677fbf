/*
 * Shows a moment as a field-like button whose popover holds either a calendar or two time lists.
 * The value belongs to the parent: it is parsed on each render, and each choice goes out through
 * `onChange` as a new ISO text, without closing the popover. The component itself keeps only what
 * is open and the moment of its first render. A day keeps the current time and a time keeps the
 * current day, so the two can be chosen in either order.
 */
import { format } from 'date-fns'
import { CalendarIcon, ChevronDownIcon, ClockIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { enUS, es, fr, it, pt } from 'react-day-picker/locale'
import { useTranslation } from 'react-i18next'

import { fieldButtonVariants } from '../form/field-button.ts'
import { Icon } from '../icon.tsx'
import { Popover, PopoverContent, PopoverPortal, PopoverTrigger } from '../overlay/popover.tsx'
import { cn } from '../variants.ts'
import { Calendar } from './calendar.tsx'
import { TimeListBox } from './time-list-box.tsx'
import {
  HOUR_OPTIONS,
  MINUTE_OPTIONS,
  parseDateValue,
  timeOfDayOf,
  withTimeOfDay,
} from './time-of-day.ts'

/**
 * Looked up by the exact language code; one without an entry gives undefined, which leaves
 * DayPicker its default locale.
 */
const CALENDAR_LANGUAGES: Record<string, typeof enUS> = { en: enUS, es, fr, it, pt }

export type DateTimePickerProps = {
  /** An ISO 8601 text; empty for none. */
  value?: string
  /**
   * Receives UTC text from `toISOString`, although the picker shows and sets the local clock.
   */
  onChange: (value: string) => void
  disabled?: boolean
  placeholder?: ReactNode
  className?: string
  'aria-invalid'?: boolean
  'aria-label'?: string
  /** The first day that can be chosen: today unless given, none when `null`. */
  minDate?: Date | null
  /**
   * A date-fns pattern, in which quoted letters are printed as they are: the default ends in a
   * plain "h".
   */
  displayFormat?: string
  hoursLabel?: string
  minutesLabel?: string
}

export function DateTimePicker({
  value,
  onChange,
  disabled,
  placeholder,
  className,
  minDate,
  displayFormat = "dd/MM/yyyy, HH:mm'h'",
  hoursLabel,
  minutesLabel,
  ...attributes
}: DateTimePickerProps) {
  const { t, i18n } = useTranslation('common')
  // Taken once, so that the first day that can be chosen does not move while the picker stays
  // mounted.
  const [now] = useState(() => new Date())
  const [isOpen, setOpen] = useState(false)
  const [isTimeOpen, setTimeOpen] = useState(false)
  // A missing, empty or unparsable value gives undefined, which shows the placeholder and no
  // selected day.
  const date = parseDateValue(value)
  // Without a date this is 12:00, so a day chosen first is reported at noon.
  const time = timeOfDayOf(date)
  const [hour, minute] = time.split(':') as [string, string]
  // Null and undefined differ here: null lifts the limit, undefined means the moment of the first
  // render.
  const firstDay = minDate === null ? undefined : (minDate ?? now)

  // With no date yet, a time falls on today: choosing the hour 09 first reports today at 09:00.
  const chooseTime = (chosen: string) =>
    onChange(withTimeOfDay(date ?? new Date(), chosen).toISOString())

  // Closing also leaves the time lists, so the next opening starts with the calendar.
  function changeOpen(next: boolean): void {
    setOpen(next)
    if (!next) setTimeOpen(false)
  }

  return (
    <Popover open={isOpen} onOpenChange={changeOpen}>
      <PopoverTrigger
        disabled={disabled}
        className={fieldButtonVariants({ className })}
        {...attributes}
      >
        <span className={cn('truncate', !date && 'text-on-surface-muted')}>
          {date ? format(date, displayFormat) : placeholder}
        </span>
        <Icon size="sm" intent="muted">
          <CalendarIcon />
        </Icon>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          variant="menu"
          inset
          side="top"
          align="end"
          collisionPadding={16}
          className="w-auto"
        >
          {isTimeOpen ? (
            <div className="grid h-[304px] w-[284px] grid-cols-2 gap-2 p-4">
              <TimeListBox
                autoFocus
                label={hoursLabel ?? t('accessibility.hours')}
                options={HOUR_OPTIONS}
                selected={hour}
                onSelect={(chosen) => chooseTime(`${chosen}:${minute}`)}
              />
              <TimeListBox
                label={minutesLabel ?? t('accessibility.minutes')}
                options={MINUTE_OPTIONS}
                selected={minute}
                onSelect={(chosen) => chooseTime(`${hour}:${chosen}`)}
              />
            </div>
          ) : (
            <Calendar
              mode="single"
              autoFocus
              locale={CALENDAR_LANGUAGES[i18n.language]}
              weekStartsOn={1}
              selected={date}
              defaultMonth={date}
              disabled={firstDay && { before: firstDay }}
              onSelect={(day) => {
                // DayPicker reports undefined when the selected day is clicked again; ignoring it
                // keeps the value. With 14:05 shown, choosing the 20th reports the 20th at 14:05.
                if (day) onChange(withTimeOfDay(day, time).toISOString())
              }}
            />
          )}
          <div className="border-t border-outline p-3">
            <button
              type="button"
              aria-expanded={isTimeOpen}
              onClick={() => setTimeOpen(!isTimeOpen)}
              className={cn(
                'focus-ring flex h-10 w-full items-center gap-2 rounded-field border px-3 text-body-2 transition-colors',
                isTimeOpen ? 'border-main' : 'border-outline-field',
              )}
            >
              <Icon size="sm" intent="muted">
                <ClockIcon />
              </Icon>
              <span className="font-medium tabular-nums">{time}</span>
              <Icon
                size="sm"
                intent="muted"
                className={cn('ml-auto transition-transform', isTimeOpen && 'rotate-180')}
              >
                <ChevronDownIcon />
              </Icon>
            </button>
          </div>
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
