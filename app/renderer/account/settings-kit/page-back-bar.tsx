/*
 * Draws a page's top bar with a back button and a centred title; where back leads is up to the
 * caller's onBack.
 */
import { ArrowLeftIcon } from 'lucide-react'

import { IconButton } from '../../design-system/index.ts'

export type PageBackBarProps = { title: string; backLabel: string; onBack: () => void }

export function PageBackBar({ title, backLabel, onBack }: PageBackBarProps) {
  // The empty third column is as wide as the button's, which keeps the title in the middle.
  return (
    <header className="grid shrink-0 grid-cols-[2.25rem_1fr_2.25rem] items-center gap-3 px-4 py-3">
      <IconButton variant="tinted" intent="basic" size="sm" aria-label={backLabel} onClick={onBack}>
        <ArrowLeftIcon />
      </IconButton>
      <h1 className="truncate text-center text-body-1 font-semibold">{title}</h1>
    </header>
  )
}
