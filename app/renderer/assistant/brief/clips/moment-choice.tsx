import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'

import { formatDurationText } from '../../../design-system/index.ts'
import {
  type ForeseenResult,
  type MediaRecord,
  MOST_OUTPUTS,
} from '../../../foundation/api/index.ts'
import { ChoiceButton } from './choice-button.tsx'
import { MomentStill } from './moment-still.tsx'
import { lengthTextOf } from './result-length.ts'

type MomentChoiceProps = Pick<
  ComponentProps<typeof ChoiceButton>,
  'isPicked' | 'onToggle' | 'onRename' | 'foot'
> & {
  moment: ForeseenResult
  film?: MediaRecord
  filmName?: string
  /** Where not all are for the same one */
  hasWish: boolean
  /** A finished clip that stays shows just that. */
  isThere: boolean
}

/** What it is told apart by, unless that has gone with a sentence */
function subjectsSaidIn({ subjects = [], story }: ForeseenResult): string[] {
  const textOf = (wanted: boolean): string =>
    story?.sentences.flatMap(({ text, isSaid }) => (isSaid === wanted ? text : [])).join(' ') ?? ''
  const [said, leftOut] = [textOf(true), textOf(false)]
  return subjects.filter((each) => said.includes(each) || !leftOut.includes(each))
}

export function MomentChoice({
  moment,
  film,
  filmName,
  hasWish,
  isThere,
  ...choice
}: MomentChoiceProps) {
  const { t } = useTranslation('assistant')
  const { onToggle } = choice
  const { startMs } = moment.parts[0]!
  const facts = [
    isThere && t('brief.clips.kept'),
    !onToggle && t('choices.custom_number.too_many', { max: MOST_OUTPUTS }),
    hasWish && moment.wishes?.[0] && t('brief.clips.topic', { topic: moment.wishes.join(', ') }),
    formatDurationText(startMs / 1000),
    lengthTextOf(moment),
    filmName,
    subjectsSaidIn(moment).join(', '),
  ]
  return (
    <ChoiceButton
      picture={<MomentStill film={film} startMs={startMs} />}
      title={moment.title || t('result.untitled')}
      detail={facts.filter(Boolean).join(' · ')}
      {...choice}
    />
  )
}
