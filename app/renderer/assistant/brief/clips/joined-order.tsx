import { Undo2Icon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { AgentBrief, ForeseenResult } from '../../../foundation/api/index.ts'
import { ActionButton } from './action-button.tsx'
import { piecesOf, withPieceMoved, withPieceToggled } from './chosen-order.ts'
import { OrderList } from './order-list.tsx'

type JoinedOrderProps = {
  clip: ForeseenResult
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** The clips that one is put together of, in their order: each may go to another place, or out. */
export function JoinedOrder({ clip, brief, onChange }: JoinedOrderProps) {
  const { t } = useTranslation('assistant')
  const pieces = piecesOf(clip)
  if (pieces.length === 0) return null
  const rows = pieces.map((piece) => {
    const { key, title, isOut } = piece
    const toggled = withPieceToggled(brief, clip, piece)
    const name = title || t('result.untitled')
    const end = (
      <ActionButton
        label={t('brief.clips.take_out', { title: name })}
        hint={t(isOut ? 'brief.clips.keep' : 'brief.clips.take_out', { title: name })}
        icon={isOut ? Undo2Icon : XIcon}
        isPressed={isOut}
        onPress={toggled && (() => onChange(toggled))}
      />
    )
    return { key, name, isOut, end }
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
