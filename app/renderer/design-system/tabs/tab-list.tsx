/*
 * Draws a controlled tab strip that leaves the content to its caller. A click or an arrow key
 * reports the wanted value through onChange, and the selection moves when the caller passes that
 * value back.
 */
import { type KeyboardEvent, type ReactNode, useRef } from 'react'

import { SteadyLabel } from '../steady-label.tsx'
import { cn } from '../variants.ts'

export type TabListItem<Value extends string> = { value: Value; label: ReactNode }

export type TabListProps<Value extends string> = {
  tabs: readonly TabListItem<Value>[]
  /**
   * Should match one of the tabs: the matching tab alone has tabIndex 0, so without a match the
   * Tab key cannot enter the strip.
   */
  value: Value
  onChange: (value: Value) => void
  ariaLabel: string
  isFullWidth?: boolean
  look?: keyof typeof LOOKS
  className?: string
}

/**
 * Underlined tabs overlap the strip's border by one pixel, and their transparent border keeps the
 * height equal when selected.
 */
const LOOKS = {
  underlined: {
    strip: 'border-b border-outline',
    tab: '-mb-px rounded-t-medium border-b-2 border-transparent px-3 aria-selected:border-main aria-selected:font-semibold',
  },
  pills: {
    strip: 'gap-1',
    tab: 'rounded-full px-3.5 font-semibold aria-selected:bg-neutral-container',
  },
}

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowLeft: -1 }

/** A strip of tabs for screens that switch their content themselves. */
export function TabList<Value extends string>({
  tabs,
  value,
  onChange,
  ariaLabel,
  isFullWidth = false,
  look = 'underlined',
  className,
}: TabListProps<Value>) {
  const strip = useRef<HTMLDivElement>(null)

  function moveBetweenTabs(event: KeyboardEvent, index: number): void {
    const step = STEPS[event.key]
    if (step === undefined) return
    event.preventDefault()
    // Adding the length keeps the remainder from going negative: with three tabs, left from 0
    // gives (0 - 1 + 3) % 3 = 2.
    const next = (index + step + tabs.length) % tabs.length
    onChange(tabs[next]!.value)
    // The buttons are in the order of tabs, so the index fits both. Focus can move before the
    // caller re-renders, as tabIndex -1 still allows focus by script.
    strip.current?.querySelectorAll<HTMLElement>('[role=tab]')[next]?.focus()
  }

  return (
    <div
      ref={strip}
      role="tablist"
      aria-label={ariaLabel}
      className={cn('flex', LOOKS[look].strip, className)}
    >
      {tabs.map((tab, index) => (
        <button
          key={tab.value}
          type="button"
          role="tab"
          aria-selected={tab.value === value}
          tabIndex={tab.value === value ? 0 : -1}
          onClick={() => onChange(tab.value)}
          onKeyDown={(event) => moveBetweenTabs(event, index)}
          className={cn(
            'focus-ring flex h-9 shrink-0 items-center gap-1.5 text-body-2 whitespace-nowrap text-on-surface-muted transition-colors hover:text-on-surface aria-selected:text-on-surface [&_svg]:size-4',
            LOOKS[look].tab,
            isFullWidth && 'flex-1 justify-center px-1.5',
          )}
        >
          <SteadyLabel>{tab.label}</SteadyLabel>
        </button>
      ))}
    </div>
  )
}
