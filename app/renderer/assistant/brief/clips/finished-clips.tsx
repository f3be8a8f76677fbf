import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { EditedPoster } from '../../../clip-tools/posters/index.ts'
import { cn } from '../../../design-system/index.ts'
import { ClipNumber } from '../../../features/collection-results/index.ts'
import { type AgentBrief, type Conversation, type Project } from '../../../foundation/api/index.ts'
import { DemoThumbnail } from '../../../shell/thumbnails/index.ts'
import { CHOICE_LIST, ChoiceButton, FORMAT_NAMES } from './choice-button.tsx'
import { newShapeOf, shapeOf, withClipToggled } from './chosen-clips.ts'
import { ClipFoot } from './clip-foot.tsx'
import { leftOutOf } from './clip-sentences.tsx'
import { countOf } from './plan-in-step.ts'
import { isSaidAgain, lengthTextOf } from './result-length.ts'

type FinishedClipsProps = {
  listed: Project[]
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  /** Where not all clips have the same one */
  hasShapes: boolean
  /** There is nothing beside the only one to choose. */
  isAlone: boolean
  onChange: (brief: AgentBrief) => void
}

/** What becomes of each finished clip: a click takes it out of the plan, or into it. */
export function FinishedClips({
  listed,
  original,
  brief,
  projects,
  hasShapes,
  isAlone,
  onChange,
}: FinishedClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  // Any of them may show what is said in it: no row gets wider by a click.
  const hasStories = [...(brief.results ?? []), ...(brief.joining ?? [])].some(
    ({ projectId, story }) => projectId && story,
  )
  // Nobody has to look for what the only one that gets shorter loses.
  const isOnly = countOf(original.clips, 'changed') === 1
  return (
    // It ends within a row, which tells that there are more.
    <ul className={cn(CHOICE_LIST, isAlone && 'max-h-none!')}>
      {listed.map((project) => {
        const { projectId, title } = project
        const own = brief.clips!.filter((each) => each.projectId === projectId)
        const { becomes, isBeside, isBack } = own[0]!
        const isPicked = becomes !== 'kept'
        const shapes = own.flatMap((clip) => newShapeOf(clip, brief, projects) ?? [])
        const next = withClipToggled(brief, projectId, original, projects)
        const change =
          shapes.map((shape) => t(`format_short.${FORMAT_NAMES[shape]}`)).join(', ') ||
          (becomes !== 'new' && becomes !== 'joined' && t(`clips.${isBack ? 'back' : becomes}`))
        const [made, ...versions] = (brief.results ?? []).filter(
          (each) => each.projectId === projectId,
        )
        const isIdle = shapes.length === 0 && made !== undefined && isSaidAgain(made, project)
        const changed = isBeside ? t('clips.beside', { end: change }) : change
        const end = isIdle ? t('clips.kept') : changed
        // Versions of one clip have the same title.
        const isOfSeveral = listed.some((each) => each !== project && each.title === title)
        const isShapeTold = isOfSeveral || (hasShapes && shapes.length === 0)
        const shape = isShapeTold && t(`format_short.${FORMAT_NAMES[shapeOf(project)]}`)
        return (
          <li key={projectId} className={cn('min-w-0', hasStories && 'col-span-full')}>
            <FinishedClip
              project={project}
              shape={shape}
              length={made && lengthTextOf(made)}
              end={end}
              isPicked={isPicked}
              isAlone={isAlone}
              onToggle={next && (() => onChange(next))}
              foot={
                made?.id && (
                  <ClipFoot
                    versions={[made, ...versions]}
                    hasHint={!isAlone}
                    isOpenAtFirst={isOnly && leftOutOf(made) > 0}
                    {...{ original, brief, onChange }}
                  />
                )
              }
            />
          </li>
        )
      })}
    </ul>
  )
}

type FinishedClipProps = {
  project: Project
  shape: string | false
  /** How long it will be */
  length?: string | false
  end: string | false
  isPicked: boolean
  isAlone: boolean
  onToggle?: () => void
  foot?: ReactNode
}

function FinishedClip({ project, shape, length, end, ...choice }: FinishedClipProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'result' })
  const { projectId, title, number, posterUrl, headRevision } = project
  const picture = (
    <>
      <span className="relative size-12 shrink-0 overflow-hidden rounded-medium bg-surface-variant">
        <DemoThumbnail src={posterUrl} width={48} height={48} />
        <EditedPoster
          projectId={projectId}
          isEdited={headRevision > 1}
          className="absolute inset-0 size-full bg-surface-variant object-contain"
        />
      </span>
      {number !== undefined && <ClipNumber number={number} label={t('number', { number })} />}
    </>
  )
  const detail = [shape, end, length].filter(Boolean).join(' · ')
  return (
    <ChoiceButton {...choice} picture={picture} title={title || t('untitled')} detail={detail} />
  )
}
