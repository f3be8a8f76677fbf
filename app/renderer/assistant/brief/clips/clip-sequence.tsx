import { useTranslation } from 'react-i18next'

import type { AgentBrief } from '../../../foundation/api/index.ts'
import { FORMAT_NAMES } from './choice-button.tsx'
import { type ClipThen, withClipMoved } from './chosen-sequence.ts'
import { Folded } from './folded.tsx'
import { OrderList } from './order-list.tsx'

type ClipSequenceProps = {
  clips: ClipThen[]
  /** Those that are there now, as they stand */
  present: string[]
  original: AgentBrief
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** In which order all clips stand once a plan is carried out: each may go to another place. */
export function ClipSequence({ clips, present, original, brief, onChange }: ClipSequenceProps) {
  const { t } = useTranslation('assistant')
  const label = t('brief.clips.sequence')
  const namesakes = Map.groupBy(clips, ({ title }) => title)
  return (
    // An order that somebody has asked for is there to be seen.
    <Folded label={label} isOpenAtFirst={original.isOrdered}>
      <OrderList
        label={label}
        className="mt-1 max-w-120"
        rows={clips.map(({ key, title, shape, length }) => {
          // Versions of one clip have the same title.
          const isOfSeveral = namesakes.get(title)!.length > 1
          const facts = isOfSeveral && [t(`brief.format_short.${FORMAT_NAMES[shape]}`), length]
          return {
            key,
            name: title || t('result.untitled'),
            detail: facts ? facts.filter(Boolean).join(' · ') : undefined,
          }
        })}
        onMove={(from, to) => onChange(withClipMoved(brief, clips, from, to, present))}
      />
    </Folded>
  )
}
