import { useTranslation } from 'react-i18next'

import {
  type AgentBrief,
  type Aspect,
  ASPECTS,
  type ClipSet,
  type Conversation,
  type Project,
} from '../../../foundation/api/index.ts'
import { CHOICE_LIST, ChoiceButton, FORMAT_NAMES } from './choice-button.tsx'
import { withFormerShaped, withFormerToggled } from './chosen-former.ts'
import { ClipPicture } from './clip-picture.tsx'
import { shapeOf } from './clip-shapes.ts'
import { Folded } from './folded.tsx'
import { durationTextOf } from './result-length.ts'
import { ShapeChoice } from './shape-choice.tsx'
import { useClipRename } from './use-clip-rename.ts'
import type { FilmNames } from './use-film-names.ts'

type FormerClipsProps = {
  former: Project[]
  sets: ClipSet[]
  filmNames: FilmNames
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  onChange: (brief: AgentBrief) => void
}

/** The clips that were taken out or replaced before, each of which comes back by a click */
export function FormerClips({ former, ...plan }: FormerClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const label = t('former', { count: former.length })
  const isBack = ({ projectId }: Project): boolean =>
    plan.brief.clips?.some((clip) => clip.projectId === projectId) === true
  return (
    <Folded label={label} isOpenAtFirst={former.some(isBack)}>
      <p className="mt-1 mb-3 text-caption text-on-surface-muted">{t('former_hint')}</p>
      <ul aria-label={label} className={CHOICE_LIST}>
        {former.map((clip) => (
          <li key={clip.projectId} className="min-w-0">
            <FormerRow clip={clip} isBack={isBack(clip)} {...plan} />
          </li>
        ))}
      </ul>
    </Folded>
  )
}

type FormerRowProps = Omit<FormerClipsProps, 'former'> & { clip: Project; isBack: boolean }

function FormerRow({
  clip,
  isBack,
  sets,
  filmNames,
  original,
  brief,
  projects,
  onChange,
}: FormerRowProps) {
  const { t } = useTranslation('assistant')
  const { projectId, title, durationMs } = clip
  const rename = useClipRename(projectId)
  const { says } = brief.former?.find((each) => each.projectId === projectId) ?? {}
  const shape = brief.results?.find((each) => each.projectId === projectId)?.aspect ?? shapeOf(clip)
  const inShape = (next: Aspect) => withFormerShaped(brief, projectId, next, original, projects)
  const hasShapes = ASPECTS.every((each) => inShape(each))
  // By these, people know it from the version that came for it.
  const facts = [
    isBack && t('brief.clips.back'),
    t(`brief.format_short.${FORMAT_NAMES[shape]}`),
    durationMs !== null && durationTextOf(durationMs),
    says && t('brief.clips.topic', { topic: says }),
    filmNames(clip.films),
  ]
  return (
    <ChoiceButton
      picture={<ClipPicture clip={clip} />}
      title={title || t('result.untitled')}
      detail={facts.filter(Boolean).join(' · ')}
      isPicked={isBack}
      onToggle={() => onChange(withFormerToggled(inShape(shapeOf(clip)) ?? brief, projectId, sets))}
      onRename={rename}
      foot={
        isBack &&
        hasShapes && (
          // In another shape than it has, it is made anew.
          <div className="-mt-2 flex justify-end px-2 pb-1">
            <ShapeChoice shape={shape} onChoose={(next) => onChange(inShape(next)!)} />
          </div>
        )
      }
    />
  )
}
