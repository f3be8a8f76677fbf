import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import {
  type AgentBrief,
  type ClipSet,
  type Conversation,
  keepsOldClips,
  withOldClips,
} from '../../../foundation/api/index.ts'
import { choosableClips, untouchedClips, withoutIdleClips } from './chosen-clips.ts'
import { formerClips } from './chosen-former.ts'
import { clipsThen } from './chosen-sequence.ts'
import { withOwnTitles } from './chosen-titles.ts'
import { ClipSequence } from './clip-sequence.tsx'
import { shapeOf } from './clip-shapes.ts'
import { FinishedClips } from './finished-clips.tsx'
import { FormerClips } from './former-clips.tsx'
import { NewMoments } from './new-moments.tsx'
import { OldClips } from './old-clips.tsx'
import { countOf, newMomentsOf } from './plan-in-step.ts'
import { ShapeOfAll } from './shape-of-all.tsx'
import { SingleClips } from './single-clips.tsx'
import { StayingClips } from './staying-clips.tsx'
import { useFilmNames } from './use-film-names.ts'

type BriefClipsProps = {
  /** As it was proposed */
  original: AgentBrief
  /** As it is chosen now */
  brief: AgentBrief
  projects: Conversation['projects']
  media?: Conversation['media']
  /** The clips that belonged together, set after set */
  sets?: ClipSet[]
  /** What it costs as it is chosen now, in credits */
  cost?: number | null
  isUpdating: boolean
  onChange: (brief: AgentBrief) => void
}

/** The clips of a plan to choose from: finished ones that it changes, and what its new ones show. */
export function BriefClips({
  original: proposed,
  brief: chosen,
  projects = {},
  media,
  sets = [],
  cost,
  isUpdating,
  onChange,
}: BriefClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const [areOldKept, setOldKept] = useState<boolean>()
  const original = withOwnTitles(proposed, projects)
  const brief = withOwnTitles(chosen, projects)
  const listed = choosableClips(original, projects)
  const untouched = untouchedClips(original, projects)
  const hasFinished = listed.length > 0
  const shapes = [
    ...[...listed, ...untouched].map(shapeOf),
    ...(original.results ?? []).map(({ aspect }) => aspect),
  ]
  const hasShapes = new Set(shapes).size > 1
  const hasMoments = original.others !== undefined
  const hasNew = original.outputs > countOf(original.clips, 'changed')
  const isAlone = listed.length === 1 && !hasNew
  const hasSentences = original.results?.some(({ story }) => story)
  const hint = t(isAlone && hasSentences ? 'said.hint' : 'hint')
  // Also where somebody has still to choose which change
  const hasChanged = [original, ...(hasFinished ? [brief] : [])].some(
    (plan) => keepsOldClips(plan) !== undefined,
  )
  const former = formerClips(original, sets, projects)
  const films = [...listed, ...untouched, ...former].flatMap((clip) => clip.films ?? [])
  const offered = (original.others ?? []).flatMap(({ parts }) => parts.map((part) => part.mediaId))
  const filmNames = useFilmNames([...brief.media, ...films, ...offered], media)
  const hasOthers = untouched.length > 0 || former.length > 0
  // What would only be made again as it is gets no place of its own.
  const asMade = withoutIdleClips(brief, original, projects)
  const then = clipsThen(asMade, projects)
  if (!hasFinished && !hasMoments && !hasChanged && !hasOthers) return null
  /** With the last changed clip, what was chosen for its old one would go. */
  const change = (next: AgentBrief): void => {
    const isFirst = keepsOldClips(brief) === undefined && keepsOldClips(next) !== undefined
    onChange(isFirst && areOldKept !== undefined ? withOldClips(next, areOldKept, original) : next)
  }
  const plan = { original, brief, asMade, projects, hasShapes, filmNames, onChange: change }
  const price = (
    <p
      aria-live="polite"
      className={cn(
        'text-caption font-semibold text-on-surface tabular-nums transition-opacity',
        isUpdating && 'opacity-dim-2',
      )}
    >
      {typeof cost === 'number' && t('cost', { count: cost })}
    </p>
  )
  // What was proposed has its price told above the card.
  const isPriceOpen = !hasFinished && !hasMoments && chosen !== proposed
  return (
    <section aria-label={t('title')} className="@container border-t border-outline px-5 py-4">
      {(hasFinished || hasMoments) && (
        <div className="mb-3 flex flex-wrap items-baseline justify-end gap-x-4 gap-y-2 text-caption text-on-surface-muted">
          <p className="min-w-0 flex-1 basis-60">{hasFinished ? hint : t('moments_hint')}</p>
          <ShapeOfAll {...{ original, brief, projects, onChange }} />
          {price}
        </div>
      )}
      {hasFinished && <FinishedClips listed={listed} isAlone={isAlone} {...plan} />}
      {hasChanged && (
        <OldClips
          className={cn(hasFinished && 'mt-3')}
          {...{ original, brief }}
          onChange={(next) => {
            setOldKept(keepsOldClips(next))
            onChange(next)
          }}
        />
      )}
      {hasMoments && (
        <div className={cn(hasFinished && 'mt-3')}>
          {hasFinished && newMomentsOf(original).length > 0 && (
            <p className="mt-5 mb-3 text-caption text-on-surface-muted">{t('moments_hint')}</p>
          )}
          <NewMoments {...{ original, brief, asMade, media, projects, filmNames, onChange }} />
        </div>
      )}
      <SingleClips {...{ original, brief, projects, onChange }} />
      {untouched.length > 0 && (
        <StayingClips listed={untouched} price={isPriceOpen && price} {...plan} />
      )}
      {former.length > 0 && (
        <FormerClips {...{ former, sets, filmNames, original, brief, projects, onChange }} />
      )}
      {then.length > 1 && (
        <ClipSequence
          clips={then}
          present={sets.at(-1) ?? []}
          brief={asMade}
          {...{ original, onChange }}
        />
      )}
    </section>
  )
}
