/*
 * A button that toggles the sidebar and then moves the focus to whichever toggle can be reached
 * afterwards. Its aria-keyshortcuts value also serves as the mark by which the toggles on the page
 * are found.
 */
import { PanelLeftIcon } from 'lucide-react'
import type { ReactElement } from 'react'
import { flushSync } from 'react-dom'

import { Button, cn } from '../../design-system/index.ts'

const SHORTCUT = '['

export type SidebarToggleButtonProps = {
  label: string
  icon?: ReactElement
  onToggle: () => void
  className?: string
}

export function SidebarToggleButton({
  label,
  icon = <PanelLeftIcon />,
  onToggle,
  className,
}: SidebarToggleButtonProps) {
  return (
    <Button
      variant="ghost"
      intent="neutral"
      size="icon"
      shape="pill"
      aria-label={label}
      aria-keyshortcuts={SHORTCUT}
      className={cn('size-7 [&_svg]:size-4', className)}
      onClick={() => {
        // Renders the change at once, since the search for a toggle on the next line reads inert
        // from the DOM and would otherwise see the old state.
        flushSync(onToggle)
        focusReachableToggle()
      }}
    >
      {icon}
    </Button>
  )
}

/** A sidebar that folds away takes its button along; the page's own then takes over, and back. */
function focusReachableToggle(): void {
  const toggles = document.querySelectorAll<HTMLElement>(`button[aria-keyshortcuts="${SHORTCUT}"]`)
  // Takes the first toggle in document order that is not inside an inert part. If there is none,
  // the focus stays where it is.
  const reachable = [...toggles].find((toggle) => !toggle.closest('[inert]'))
  reachable?.focus({ preventScroll: true })
}
