/*
 * Shows a scrolling list of options of which the parent holds the chosen one. On mounting it
 * scrolls that option to the middle and may focus it; after that the arrow keys move the focus
 * alone, and a click, or Enter on the focused button, reports the choice.
 */
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react'

import { cn } from '../variants.ts'

export type TimeListBoxProps = {
  label: string
  options: readonly string[]
  selected: string
  autoFocus?: boolean
  onSelect: (option: string) => void
}

const KEY_STEPS: Record<string, number | undefined> = { ArrowUp: -1, ArrowDown: 1 }

/** Tab passes the list by in one step; the arrows lead from option to option. */
function moveBetweenOptions(event: KeyboardEvent<HTMLElement>): void {
  // Other keys have no step and go on to the button, so Enter and Space still click it.
  const step = KEY_STEPS[event.key]
  if (!step) return
  // Otherwise the arrow would scroll the list as well as move the focus.
  event.preventDefault()
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=option]')]
  // Before the first and after the last option there is no element, so the focus stays.
  options[options.indexOf(event.target as HTMLElement) + step]?.focus()
}

export function TimeListBox({
  label,
  options,
  selected,
  autoFocus = false,
  onSelect,
}: TimeListBoxProps) {
  const list = useRef<HTMLDivElement>(null)
  // Runs before the first paint, so no jump is seen. `selected` is left out of the dependencies,
  // so a later choice does not move the list under the pointer.
  useLayoutEffect(() => {
    const chosen = list.current?.querySelector<HTMLElement>('[aria-selected=true]')
    if (!list.current || !chosen) return
    // `offsetTop` counts from the list because the list is `relative`. An option 32 high at 500 in
    // a list 270 high gives 500 - 135 + 16 = 381.
    list.current.scrollTop =
      chosen.offsetTop - list.current.clientHeight / 2 + chosen.offsetHeight / 2
    if (autoFocus) chosen.focus({ preventScroll: true })
  }, [autoFocus])
  return (
    <div
      ref={list}
      role="listbox"
      aria-label={label}
      onKeyDown={moveBetweenOptions}
      className="scrollbar-thin relative flex h-full flex-col gap-0.5 overflow-y-auto overscroll-contain rounded-large border border-outline p-1"
    >
      {options.map((option) => (
        <button
          key={option}
          type="button"
          role="option"
          aria-selected={option === selected}
          tabIndex={option === selected ? 0 : -1}
          onClick={() => onSelect(option)}
          className={cn(
            'h-8 shrink-0 rounded-medium text-body-2 tabular-nums outline-none focus-visible:ring-2 focus-visible:ring-main',
            option === selected ? 'bg-main font-semibold text-on-main' : 'hover:bg-panel-hovered',
          )}
        >
          {option}
        </button>
      ))}
    </div>
  )
}
