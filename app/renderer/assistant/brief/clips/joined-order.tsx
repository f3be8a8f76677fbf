import { SquarePlusIcon, Undo2Icon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { AgentBrief, ForeseenResult } from '../../../foundation/api/index.ts'
import { ActionButton } from './action-button.tsx'
import { withMomentToggled } from './chosen-moments.ts'
import { clipApart, piecesOf, withPieceMoved, withPieceToggled } from './chosen-order.ts'
import { OrderList } from './order-list.tsx'
import { newMomentsOf } from './plan-in-step.ts'

type JoinedOrderProps = {
  clip: ForeseenResult
  original: AgentBrief
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** The clips that one is put together of, in their order: each may go to another place, or out. */
export function JoinedOrder({ clip, original, brief, onChange }: JoinedOrderProps) {
  const { t } = useTranslation('assistant')
  const pieces = piecesOf(clip)
  if (pieces.length === 0) return null
  const rows = pieces.map((piece) => {
    const { key, title, isOut } = piece
    const toggled = withPieceToggled(brief, clip, piece)
    const apart = clipApart(brief, piece)
    const withApart = apart && withMomentToggled(brief, apart, original)
    const name = title || t('result.untitled')
    const start = apart && (
      <ActionButton
        label={t('brief.clips.apart', { title: name })}
        icon={SquarePlusIcon}
        isPressed={newMomentsOf(brief).includes(apart)}
        onPress={withApart && (() => onChange(withApart))}
      />
    )
    const end = (
      <ActionButton
        label={t('brief.clips.take_out', { title: name })}
        hint={t(isOut ? 'brief.clips.keep' : 'brief.clips.take_out', { title: name })}
        icon={isOut ? Undo2Icon : XIcon}
        isPressed={isOut}
        onPress={toggled && (() => onChange(toggled))}
      />
    )
    return { key, name, isOut, start, end }
  })
  return (
    <OrderList
      label={t('brief.clips.order')}
      className="px-2 pb-2.5"
      rows={rows}
      onMove={(from, to) => onChange(withPieceMoved(brief, clip, from, to))}
    />
  )
}
