/*
 * Draws one choice of a list as a full-width button with an icon, a title, a description and a
 * chevron. It keeps no state and only reports the click. `type="button"` is needed because a
 * button inside a form submits it by default.
 */
import { ChevronRightIcon } from 'lucide-react'
import type { ReactNode } from 'react'

type ImportSourceOptionProps = {
  icon: ReactNode
  title: string
  description: string
  onClick: () => void
}

/**
 * Icon and chevron are hidden from assistive technology, so the button's name is the title
 * followed by the description. `min-w-0` lets the text column shrink, without which long texts
 * would widen the row and not be cut off.
 */
export function ImportSourceOption({ icon, title, description, onClick }: ImportSourceOptionProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      className="group focus-ring flex w-full items-center gap-3 rounded-panel border border-outline p-2.5 pr-3 text-left transition-colors hover:bg-panel-hovered"
    >
      <span
        aria-hidden
        className="grid size-10 shrink-0 place-items-center rounded-field bg-wash/6 [&_svg]:size-5"
      >
        {icon}
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate text-body-2 font-semibold">{title}</span>
        <span className="block truncate text-caption text-on-surface-muted">{description}</span>
      </span>
      <ChevronRightIcon
        aria-hidden
        className="size-4 text-on-surface-muted transition-transform group-hover:translate-x-0.5"
      />
    </button>
  )
}
