import { useTranslation } from 'react-i18next'

import type { AgentBrief } from '../../../foundation/api/index.ts'
import { FORMAT_NAMES } from './choice-button.tsx'
import { type ClipThen, withClipForward } from './chosen-sequence.ts'
import { Folded } from './folded.tsx'
import { OrderRow } from './order-row.tsx'

type ClipSequenceProps = {
  clips: ClipThen[]
  /** Those that are there now, as they stand */
  present: string[]
  original: AgentBrief
  brief: AgentBrief
  onChange: (brief: AgentBrief) => void
}

/** In which order all clips stand once a plan is carried out: each may come before the one that it follows. */
export function ClipSequence({ clips, present, original, brief, onChange }: ClipSequenceProps) {
  const { t } = useTranslation('assistant')
  const label = t('brief.clips.sequence')
  const namesakes = Map.groupBy(clips, ({ title }) => title)
  return (
    // An order that somebody has asked for is there to be seen.
    <Folded label={label} isOpenAtFirst={original.isOrdered}>
      <ol aria-label={label} className="mt-1 max-w-120">
        {clips.map(({ key, title, shape, length }, place) => {
          const next = withClipForward(brief, clips, place, present)
          // Versions of one clip have the same title.
          const isOfSeveral = namesakes.get(title)!.length > 1
          const facts = isOfSeveral && [t(`brief.format_short.${FORMAT_NAMES[shape]}`), length]
          return (
            <OrderRow
              key={key}
              place={place}
              name={title || t('result.untitled')}
              detail={facts ? facts.filter(Boolean).join(' · ') : undefined}
              onForward={next && (() => onChange(next))}
            />
          )
        })}
      </ol>
    </Folded>
  )
}
