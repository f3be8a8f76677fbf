import type { ReactNode } from 'react'

import { cn } from '../../design-system/index.ts'
import { THREAD_CARD } from '../cards/index.ts'

type OutcomeCardProps = {
  tone: 'role-success' | 'role-error' | 'role-alert'
  icon: ReactNode
  title: string
  notes: string[]
  children: ReactNode
}

export function OutcomeCard({ tone, icon, title, notes, children }: OutcomeCardProps) {
  return (
    <section className={cn(THREAD_CARD, 'flex gap-3 px-5 py-4')}>
      <span
        aria-hidden
        className={cn(
          'grid size-6 shrink-0 place-items-center rounded-full bg-role-container text-role [&_svg]:size-3.5 [&_svg]:stroke-[2.5]',
          tone,
        )}
      >
        {icon}
      </span>
      <div className="flex min-w-0 flex-1 flex-col gap-2">
        <h3 className="text-body-1 font-semibold">{title}</h3>
        <RunNotes notes={notes} />
        {children}
      </div>
    </section>
  )
}

export function RunNotes({ notes }: { notes: string[] }) {
  if (notes.length === 0) return null
  return (
    <ul className={cn('text-body-2 text-on-surface-muted', notes.length > 1 && 'list-disc pl-4')}>
      {notes.map((note, index) => (
        <li key={index}>{note}</li>
      ))}
    </ul>
  )
}
