import type { KeyboardEvent } from 'react'

const RAIL_STEPS: Record<string, number | undefined> = { ArrowUp: -1, ArrowDown: 1 }

/** For an upright tab list: the arrows move the focus from tab to tab, round the ends. */
export function moveAlongRail(event: KeyboardEvent<HTMLElement>): void {
  const step = RAIL_STEPS[event.key]
  if (!step) return
  event.preventDefault()
  event.stopPropagation()
  const tabs = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=tab]')]
  const at = tabs.findIndex((tab) => tab === event.target)
  tabs.at((at + step) % tabs.length)?.focus()
}
