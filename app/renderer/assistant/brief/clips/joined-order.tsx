import { Undo2Icon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { AgentBrief, ForeseenResult } from '../../../foundation/api/index.ts'
import { piecesOf, withJoinedForward, withPieceToggled } from './chosen-order.ts'
import { ACTION_LOOK, OrderRow } from './order-row.tsx'

type JoinedOrderProps = {
  clip: ForeseenResult
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** The clips that one is put together of, in their order: each may come before the one that it follows, or go. */
export function JoinedOrder({ clip, brief, onChange }: JoinedOrderProps) {
  const { t } = useTranslation('assistant')
  const pieces = piecesOf(clip)
  if (pieces.length === 0) return null
  return (
    <ol aria-label={t('brief.clips.order')} className="px-2 pb-2.5">
      {pieces.map((piece, place) => {
        const { key, title, isOut } = piece
        const next = withJoinedForward(brief, clip, place)
        const toggled = withPieceToggled(brief, clip, piece)
        const name = title || t('result.untitled')
        return (
          <OrderRow
            key={key}
            place={place}
            name={name}
            isOut={isOut}
            onForward={next && (() => onChange(next))}
          >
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
          </OrderRow>
        )
      })}
    </ol>
  )
}
