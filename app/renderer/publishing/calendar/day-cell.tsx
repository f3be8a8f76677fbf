/*
 * Draws one day of the wide month: its number, up to three chips for posts, and a popover when
 * there are more. Pressing a chip hands its post to onOpen, from the cell or from the popover,
 * while pressing the rest of the cell hands the date to onDayClick. How many lines a chip may take
 * depends on the number of posts and on the height of the cell.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
} from '../../design-system/index.ts'
import { STATUS_LOOKS } from '../details/index.ts'
import { clockTimeOf, type LoadedPublication, PLATFORM_LABELS } from '../publications/index.ts'
import type { MonthGridCell } from './month-grid.ts'
import { useCalendarNames } from './month-view.ts'

/**
 * Counts the rows in a cell, so the button for further posts takes the place of the third chip.
 */
const MOST_CHIPS = 3
/** Cut within a word, or the time would stand alone in a narrow day. */
const ONE_LINE = 'line-clamp-1 break-all'
/** Fewer posts take more lines of the same room; a low week has only three. */
const CHIP_LINES = [
  'line-clamp-3',
  'line-clamp-1 break-all [@container(height>=6.5rem)]:line-clamp-2 [@container(height>=6.5rem)]:break-normal',
  ONE_LINE,
]

/**
 * The publications are those of this one day, in the order in which the chips appear.
 */
export type DayCellProps = MonthGridCell & {
  isToday: boolean
  publications: readonly LoadedPublication[]
  onDayClick: (day: Date) => void
  onOpen: (publication: LoadedPublication) => void
}

export function DayCell({
  date,
  isCurrentMonth,
  isToday,
  publications,
  onDayClick,
  onOpen,
}: DayCellProps) {
  const names = useCalendarNames()
  // Three posts show as three chips. Five show as two chips and a button for the other three, so
  // the cell never holds more than three rows.
  const shown =
    publications.length > MOST_CHIPS ? publications.slice(0, MOST_CHIPS - 1) : publications
  // The day's button fills the cell beneath the chips, since buttons cannot be nested. The layer
  // of chips ignores the pointer but its children accept it, so a press between chips reaches the
  // day. With container-type size the content adds nothing to the cell's height; the grid row has
  // to give it, and the height queries measure that.
  return (
    <div
      className={cn(
        'relative border-t border-outline not-nth-[7n+1]:border-l [container-type:size]',
        !isCurrentMonth && 'bg-wash/3',
      )}
    >
      <button
        type="button"
        aria-label={names.date(date)}
        aria-current={isToday ? 'date' : undefined}
        onClick={() => onDayClick(date)}
        className="absolute inset-0 flex cursor-default! items-start p-px outline-focus [@container(height>=6.5rem)]:p-1 focus-visible:outline-2 focus-visible:-outline-offset-2"
      >
        <DayNumber
          {...{ date, isToday, isCurrentMonth }}
          className="size-5 text-caption [@container(height>=6.5rem)]:size-6"
        />
      </button>
      <div className="pointer-events-none relative flex flex-col gap-px px-1 pt-5.25 *:pointer-events-auto [@container(height>=6.5rem)]:gap-0.5 [@container(height>=6.5rem)]:pt-7.5">
        {shown.map((publication) => (
          <Chip
            key={publication.id}
            publication={publication}
            onOpen={onOpen}
            lines={CHIP_LINES[publications.length - 1]}
          />
        ))}
        {shown.length < publications.length && <MoreChips {...{ date, publications, onOpen }} />}
      </div>
    </div>
  )
}

/**
 * Shared with the phone view, so the size comes from the caller's className.
 */
export function DayNumber({
  date,
  isToday,
  isCurrentMonth,
  className,
}: MonthGridCell & { isToday: boolean; className: string }) {
  return (
    <span
      className={cn(
        'grid place-items-center rounded-full font-medium tabular-nums',
        !isCurrentMonth && 'text-on-surface-muted',
        isToday && 'bg-main text-on-main',
        className,
      )}
    >
      {date.getDate()}
    </span>
  )
}

/**
 * Used in the cell and in the popover. The role class of the status sets the colours, and the
 * hidden text at the end tells the status to screen readers, who cannot see them.
 */
function Chip({
  publication,
  onOpen,
  lines = ONE_LINE,
}: {
  publication: LoadedPublication
  onOpen: DayCellProps['onOpen']
  /**
   * CHIP_LINES has entries for one to three posts. With five, index 4 gives undefined and this
   * default applies, as it does in the popover, which passes no lines.
   */
  lines?: string
}) {
  const { t } = useTranslation('calendar')
  const { title, platform, status, scheduleAt } = publication
  const { role, name } = STATUS_LOOKS[status]
  // An empty title is filtered out, so the platform's label does not end in a stray dot.
  const label = [PLATFORM_LABELS[platform], title].filter(Boolean).join(' · ')
  return (
    <button
      type="button"
      title={label}
      data-publication={publication.id}
      onClick={() => onOpen(publication)}
      className={cn(
        // Relative, or the hidden status stands beyond the cut and widens the month.
        'focus-ring relative shrink-0 rounded-medium bg-role-container px-1.5 py-px text-left text-caption text-on-role-container hover:bg-role-container-hovered',
        role,
      )}
    >
      <span className={cn('wrap-anywhere', lines)}>
        <span className="font-semibold tabular-nums">{clockTimeOf(scheduleAt)}</span> {label}
      </span>
      <span className="sr-only">, {t(`eventDialog.status.${name}`)}</span>
    </button>
  )
}

/**
 * The popover lists all posts of the day, including those already shown as chips. The count on the
 * trigger must use the same MOST_CHIPS - 1 as the slice in DayCell, or the two would disagree.
 */
function MoreChips({
  date,
  publications,
  onOpen,
}: Pick<DayCellProps, 'date' | 'publications' | 'onOpen'>) {
  const { t } = useTranslation('calendar')
  const names = useCalendarNames()
  const [isOpen, setOpen] = useState(false)
  // Held in state rather than in a ref object, so that the popover renders again with the month's
  // section as its boundary once the trigger exists.
  const [trigger, setTrigger] = useState<Element | null>(null)
  // Closes the popover before handing the post on, so that it does not stay open beneath the
  // dialog.
  const open = (publication: LoadedPublication) => {
    setOpen(false)
    onOpen(publication)
  }
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger
        ref={setTrigger}
        className="focus-ring hover-overlay rounded-medium px-1.5 text-left text-caption font-medium text-on-surface-muted"
      >
        {t('moreEvents', { count: publications.length - (MOST_CHIPS - 1) })}
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          // Below the month there may be notices.
          collisionBoundary={trigger?.closest('section') ?? undefined}
          className="flex max-h-[min(20rem,var(--available-height))] w-72 flex-col gap-1 overflow-y-auto p-3"
        >
          <p className="mb-1 text-caption font-semibold">
            {names.weekday(date)} · {names.date(date)}
          </p>
          {publications.map((publication) => (
            <Chip key={publication.id} publication={publication} onOpen={open} />
          ))}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
