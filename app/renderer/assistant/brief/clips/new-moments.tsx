/*
 * Lists the new clips of a plan as rows to switch on and off, with the other moments on offer
 * behind a fold button. The plan itself is not kept here: a click hands a whole new brief to
 * onChange, and the next render reads that. Only the order of the rows and the state of the fold
 * are local, so a moment taken out keeps its row as long as it is still on offer.
 */
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import {
  type AgentBrief,
  type Conversation,
  resultKeyOf,
  type Versions,
  versionsApart,
} from '../../../foundation/api/index.ts'
import { CHOICE_LIST } from './choice-button.tsx'
import { withMomentToggled } from './chosen-moments.ts'
import { withTitle } from './chosen-titles.ts'
import { ClipFoot } from './clip-foot.tsx'
import { FoldToggle } from './fold-toggle.tsx'
import { MomentChoice } from './moment-choice.tsx'
import { newMomentsOf } from './plan-in-step.ts'
import type { FilmNames } from './use-film-names.ts'

/**
 * The versions of a clip share one row, and the key of the first stands for them all.
 */
const keyOf = ([moment]: Versions): string => resultKeyOf(moment)

/**
 * Whatever was planned since the card is there keeps its row: a click must not move it from under the hand. What is said
 * in it may have changed.
 */
function useRows(planned: Versions[], others: Versions[]): Versions[] {
  const [keys, setKeys] = useState(() => planned.map(keyOf))
  const added = planned.map(keyOf).filter((key) => !keys.includes(key))
  // Setting state while rendering makes React render again at once, before the page shows it. The
  // check ends this: by then the added keys are among the kept ones.
  if (added.length > 0) setKeys([...keys, ...added])
  const moments = new Map([...planned, ...others].map((moment) => [keyOf(moment), moment]))
  // Keys are not dropped. A moment found neither in the plan nor among the others has no row for
  // now, but gets its old place again if it returns.
  return [...keys, ...added].flatMap((key) => {
    const moment = moments.get(key)
    return moment ? [moment] : []
  })
}

type NewMomentsProps = {
  original: AgentBrief
  brief: AgentBrief
  /** What a start of it carries out */
  asMade: AgentBrief
  media: Conversation['media']
  projects: NonNullable<Conversation['projects']>
  filmNames: FilmNames
  onChange: (brief: AgentBrief) => void
}

/** What the new clips of a plan show, and what they may show instead. */
export function NewMoments({
  original,
  brief,
  asMade,
  media,
  projects,
  filmNames,
  onChange,
}: NewMomentsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const [isOpen, setOpen] = useState(false)
  const toggleRef = useRef<HTMLLIElement>(null)
  const planned = versionsApart(newMomentsOf(brief))
  const plannedKeys = new Set(planned.map(keyOf))
  // Versions are not grouped here, since a row counts as coming as soon as one of its versions is.
  const comingKeys = new Set(newMomentsOf(asMade).map(resultKeyOf))
  const offered = versionsApart(brief.others ?? [])
  const rows = useRows(planned, offered)
  const rowKeys = new Set(rows.map(keyOf))
  // A moment taken out is on offer again but still has its row, so it must not show in the fold or
  // in its number as well.
  const others = offered.filter((moment) => !rowKeys.has(keyOf(moment)))
  // A moment without a wish counts as undefined, so one with a wish and one without make two, and
  // the wishes are shown. Where all agree, they would tell nothing apart.
  const wishes = new Set(rows.map(([moment]) => moment.wishes?.[0]))

  // Runs once the others are in the page: the element after the toggle is then the first of them.
  // Closing the fold scrolls nothing.
  useEffect(() => {
    if (isOpen) toggleRef.current?.nextElementSibling?.scrollIntoView({ block: 'nearest' })
  }, [isOpen])

  const rowOf = (versions: Versions) => {
    const [moment] = versions
    const key = keyOf(versions)
    const next = withMomentToggled(brief, moment, original)
    // A moment can be planned and still not be made by a start. It is then marked as there, not as
    // picked.
    const isComing = versions.some((each) => comingKeys.has(resultKeyOf(each)))
    // Whatever may get one keeps its button, and so the focus, once it does.
    const hasFoot = moment.id === undefined ? undefined : rowKeys.has(key)
    // The foot has three cases: undefined for a moment without an id, false in the fold, true in a
    // row of its own, which then takes the full width. A new title also needs the clip to be
    // planned.
    return (
      <li key={key} className={cn('min-w-0', hasFoot && 'col-span-full')}>
        <MomentChoice
          moment={moment}
          film={media?.[moment.parts[0]!.mediaId]}
          filmName={filmNames(moment.parts.map(({ mediaId }) => mediaId))}
          hasWish={wishes.size > 1}
          isPicked={isComing}
          isThere={plannedKeys.has(key) && !isComing}
          onToggle={next && (() => onChange(next))}
          onRename={
            hasFoot && plannedKeys.has(key)
              ? (written) => onChange(withTitle(brief, versions, written))
              : undefined
          }
          foot={
            hasFoot && (
              <ClipFoot
                versions={versions}
                isPicked={plannedKeys.has(key)}
                {...{ original, brief, projects, filmNames, onChange }}
              />
            )
          }
        />
      </li>
    )
  }
  const toggle = (
    <li
      key="others"
      ref={toggleRef}
      className="sticky -bottom-1 z-1 col-span-full -mx-1 bg-surface px-1 py-0.5"
    >
      <FoldToggle isOpen={isOpen} onToggle={() => setOpen(!isOpen)}>
        {t('others', { number: others.length })}
      </FoldToggle>
    </li>
  )
  return (
    <ul aria-label={t('moments')} className={CHOICE_LIST}>
      {/* One list of children: a row that moves up among them keeps the keyboard's place. */}
      {[...rows.map(rowOf), others.length > 0 && toggle, ...(isOpen ? others.map(rowOf) : [])]}
    </ul>
  )
}
