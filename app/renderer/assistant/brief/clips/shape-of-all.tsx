/*
 * Shows the shape that the clips of a plan share and sets another for all of them at once, by
 * handing a new brief to onChange.
 */
import { useTranslation } from 'react-i18next'

import type { AgentBrief, Conversation } from '../../../foundation/api/index.ts'
import { clipsMadeBy, sharedShapeOf, withShapeOfAll } from './chosen-shapes.ts'
import { ShapeChoice } from './shape-choice.tsx'

type ShapeOfAllProps = {
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  onChange: (brief: AgentBrief) => void
}

/** One shape for all clips that a plan makes, where it makes several */
export function ShapeOfAll({ original, brief, projects, onChange }: ShapeOfAllProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  // Only clips whose first version has an id are counted. With fewer than two of them, the choice
  // in the row is enough.
  if (clipsMadeBy(brief).filter(([{ id }]) => id).length < 2) return null
  return (
    <div className="-my-2 flex items-center gap-1">
      <span aria-hidden>{t('all')}</span>
      <ShapeChoice
        label={t('shape_of_all')}
        shape={sharedShapeOf(brief)}
        onChoose={(shape) => onChange(withShapeOfAll(brief, shape, original, projects))}
      />
    </div>
  )
}
