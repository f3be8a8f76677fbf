import { useTranslation } from 'react-i18next'

import { Checkbox } from '../../../design-system/index.ts'
import type { AgentBrief, Conversation } from '../../../foundation/api/index.ts'
import { areSinglesOut, singleClips, withSinglesOut } from './chosen-singles.ts'

type SingleClipsProps = {
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  onChange: (brief: AgentBrief) => void
}

/** Whether the clips that a plan puts together go, once they are told in one. */
export function SingleClips({ original, brief, projects, onChange }: SingleClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const singles = singleClips(brief, original, projects)
  if (singles.length === 0) return null
  return (
    <label className="mt-3 flex w-fit cursor-pointer items-center gap-2.5 text-body-2">
      <Checkbox
        checked={areSinglesOut(brief, singles)}
        onCheckedChange={(areOut) =>
          onChange(withSinglesOut(brief, singles, areOut, original, projects))
        }
      />
      {t('singles_out', { count: singles.length })}
    </label>
  )
}
