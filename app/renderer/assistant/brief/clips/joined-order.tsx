import { ArrowUpIcon, Undo2Icon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { AgentBrief, ForeseenResult } from '../../../foundation/api/index.ts'
import { piecesOf, withJoinedForward, withPieceToggled } from './chosen-order.ts'

const ACTION_LOOK =
  'focus-ring grid size-7 place-items-center rounded-medium text-on-surface-muted transition-colors hover:text-on-surface aria-disabled:cursor-not-allowed aria-disabled:opacity-dim-3'

type JoinedOrderProps = {
  clip: ForeseenResult
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** The clips that one is put together of, in their order: each may come before the one that it follows, or go. */
export function JoinedOrder({ clip, brief, onChange }: JoinedOrderProps) {
  const { t } = useTranslation('assistant')
  const pieces = piecesOf(brief, clip)
  if (pieces.length === 0) return null
  return (
    <ol aria-label={t('brief.clips.order')} className="px-2 pb-2.5">
      {pieces.map((piece, place) => {
        const { key, title, isOut } = piece
        const next = withJoinedForward(brief, clip, place)
        const toggled = withPieceToggled(brief, clip, piece)
        const name = title || t('result.untitled')
        return (
          <li key={key} className="flex h-7 items-center gap-2 pl-2 text-body-2">
            <span className="w-4 text-caption text-on-surface-muted tabular-nums">{place + 1}</span>
            <span
              title={name}
              className={cn(
                'min-w-0 flex-1 truncate',
                isOut && 'text-on-surface-muted line-through',
              )}
            >
              {name}
            </span>
            <button
              type="button"
              aria-label={t('brief.clips.forward', { title: name })}
              title={t('brief.clips.forward', { title: name })}
              aria-disabled={!next}
              className={ACTION_LOOK}
              onClick={next && (() => onChange(next))}
            >
              <ArrowUpIcon aria-hidden className="size-4" />
            </button>
            <button
              type="button"
              aria-label={t('brief.clips.take_out', { title: name })}
              aria-pressed={isOut}
              title={t(isOut ? 'brief.clips.keep' : 'brief.clips.take_out', { title: name })}
              aria-disabled={!toggled}
              className={ACTION_LOOK}
              onClick={toggled && (() => onChange(toggled))}
            >
              {isOut ? (
                <Undo2Icon aria-hidden className="size-3.5" />
              ) : (
                <XIcon aria-hidden className="size-3.5" />
              )}
            </button>
          </li>
        )
      })}
    </ol>
  )
}
