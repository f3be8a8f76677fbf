import { useTranslation } from 'react-i18next'

import { EditedPoster } from '../../../clip-tools/posters/index.ts'
import { cn } from '../../../design-system/index.ts'
import { ClipNumber } from '../../../features/collection-results/index.ts'
import type { AgentBrief, Conversation, Project } from '../../../foundation/api/index.ts'
import { DemoThumbnail } from '../../../shell/thumbnails/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'
import { choosableClips, newShapeOf, withClipToggled } from './chosen-clips.ts'

const FORMAT_NAMES = { '9:16': 'vertical', '16:9': 'horizontal', '1:1': 'square' } as const

type BriefClipsProps = {
  /** As it was proposed */
  original: AgentBrief
  /** As it is chosen now */
  brief: AgentBrief
  projects: Conversation['projects']
  /** What it costs as it is chosen now, in credits */
  cost?: number | null
  isUpdating: boolean
  onChange: (brief: AgentBrief) => void
}

/** What becomes of each finished clip: a click takes it out of the plan, or into it. */
export function BriefClips({
  original,
  brief,
  projects = {},
  cost,
  isUpdating,
  onChange,
}: BriefClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  const clips = choosableClips(original, projects)
  if (clips.length === 0) return null
  return (
    <section aria-label={t('clips.title')} className="border-t border-outline px-5 py-4">
      <div className="mb-3 flex items-baseline gap-4 text-caption text-on-surface-muted">
        <p className="min-w-0 flex-1">{t('clips.hint')}</p>
        <p
          aria-live="polite"
          className={cn(
            'font-semibold text-on-surface tabular-nums transition-opacity',
            isUpdating && 'opacity-dim-2',
          )}
        >
          {typeof cost === 'number' && t('clips.cost', { count: cost })}
        </p>
      </div>
      {/* It ends within a row, which tells that there are more. */}
      <ul className="-m-1 grid max-h-120 gap-2 overflow-y-auto p-1 @md:grid-cols-2">
        {clips.map((project) => {
          const { projectId } = project
          const own = brief.clips!.filter((each) => each.projectId === projectId)
          const { becomes, isBeside } = own[0]!
          const shapes = own.flatMap((clip) => newShapeOf(clip, brief, projects) ?? [])
          const next = withClipToggled(brief, projectId, original, projects)
          const change =
            shapes.map((shape) => t(`format_short.${FORMAT_NAMES[shape]}`)).join(', ') ||
            (becomes !== 'new' && t(`clips.${becomes}`))
          const end = isBeside ? t('clips.beside', { end: change }) : change
          return (
            <li key={projectId} className="min-w-0">
              <ClipChoice
                project={project}
                end={next ? end : t('clips.last', { end })}
                isPicked={becomes !== 'kept'}
                onToggle={next && (() => onChange(next))}
              />
            </li>
          )
        })}
      </ul>
    </section>
  )
}

type ClipChoiceProps = {
  project: Project
  end: string | false
  isPicked: boolean
  /** Missing for the last one that there is to make */
  onToggle?: () => void
}

function ClipChoice({ project, end, isPicked, onToggle }: ClipChoiceProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'result' })
  const { projectId, title, number, posterUrl, headRevision } = project
  return (
    <button
      type="button"
      aria-pressed={isPicked}
      aria-disabled={!onToggle}
      className={cn(
        OPTION_LOOK,
        'flex w-full items-center gap-3 p-2 pr-3 aria-disabled:cursor-not-allowed',
      )}
      onClick={onToggle}
    >
      <span className="relative size-12 shrink-0 overflow-hidden rounded-medium bg-surface-variant">
        <DemoThumbnail src={posterUrl} width={48} height={48} />
        <EditedPoster
          projectId={projectId}
          isEdited={headRevision > 1}
          className="absolute inset-0 size-full bg-surface-variant object-contain"
        />
      </span>
      {number !== undefined && <ClipNumber number={number} label={t('number', { number })} />}
      <span className="min-w-0 flex-1">
        <span title={title} className="block truncate text-body-2 font-semibold">
          {title || t('untitled')}
        </span>
        <span className="block truncate text-caption text-on-surface-muted">{end}</span>
      </span>
      {isPicked && <PickedMark />}
    </button>
  )
}
