import { Undo2Icon, XIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import {
  type AgentBrief,
  type Conversation,
  type Project,
  type Versions,
  versionsMadeOf,
} from '../../../foundation/api/index.ts'
import { CHOICE_LIST, ChoiceButton, FORMAT_NAMES } from './choice-button.tsx'
import { joinedAsItIs, withClipOpened, withClipToggled } from './chosen-clips.ts'
import { ClipFoot } from './clip-foot.tsx'
import { ClipPicture } from './clip-picture.tsx'
import { leftOutOf } from './clip-sentences.tsx'
import { newShapeOf, shapeOf } from './clip-shapes.ts'
import { countOf } from './plan-in-step.ts'
import { lengthTextOf } from './result-length.ts'
import { useClipRename } from './use-clip-rename.ts'
import type { FilmNames } from './use-film-names.ts'

type FinishedClipsProps = {
  listed: Project[]
  original: AgentBrief
  brief: AgentBrief
  /** What a start of it carries out */
  asMade: AgentBrief
  projects: NonNullable<Conversation['projects']>
  /** Where not all clips have the same one */
  hasShapes: boolean
  filmNames: FilmNames
  /** It is the only clip of its plan. */
  isAlone?: boolean
  onChange: (brief: AgentBrief) => void
}

/** What becomes of each finished clip: it is made anew or stays by a click on it, and goes by one on its end. */
export function FinishedClips(props: FinishedClipsProps) {
  const { listed, brief, isAlone } = props
  // Any of them may show what is said in it: no row gets wider by a click.
  const hasStories = [...(brief.results ?? []), ...(brief.joining ?? [])].some(
    ({ projectId, story }) => projectId && story,
  )
  return (
    // It ends within a row, which tells that there are more.
    <ul className={cn(CHOICE_LIST, isAlone && 'max-h-none!')}>
      {listed.map((project) => (
        <li key={project.projectId} className={cn('min-w-0', hasStories && 'col-span-full')}>
          <FinishedRow project={project} {...props} />
        </li>
      ))}
    </ul>
  )
}

function FinishedRow({
  project,
  listed,
  original,
  brief,
  asMade,
  projects,
  hasShapes,
  filmNames,
  isAlone,
  onChange,
}: FinishedClipsProps & { project: Project }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  const { projectId, title } = project
  const rename = useClipRename(projectId)
  const { becomes: chosen } = brief.clips!.find((each) => each.projectId === projectId)!
  const own = asMade.clips!.filter((each) => each.projectId === projectId)
  const { becomes, isBeside, isBack } = own[0]!
  const [made, ...versions] = versionsMadeOf(brief.results ?? [], projectId) ?? []
  const kept = chosen === 'kept' ? joinedAsItIs(brief, projectId) : undefined
  const shown: Versions | undefined = made?.id ? [made, ...versions] : kept && [kept]
  const coming = versionsMadeOf(asMade.results ?? [], projectId) ?? []
  const shapes =
    coming.length > 1
      ? coming.map(({ aspect }) => aspect)
      : own.flatMap((clip) => newShapeOf(clip, asMade, projects) ?? [])
  const toggleOf = (change: 'changed' | 'replaced') => {
    const next = withClipToggled(brief, projectId, original, projects, change)
    return next && (() => onChange(next))
  }
  const change =
    shapes.map((shape) => t(`format_short.${FORMAT_NAMES[shape]}`)).join(', ') ||
    (becomes !== 'new' && becomes !== 'joined' && t(`clips.${isBack ? 'back' : becomes}`))
  const isOut = becomes === 'replaced'
  // Versions of one clip have the same title.
  const isOfSeveral = listed.some((each) => each !== project && each.title === title)
  const isShapeTold = isOfSeveral || (hasShapes && shapes.length === 0)
  // Nobody has to look for what the only one that gets shorter loses.
  const isOnly = countOf(original.clips, 'changed') === 1
  return (
    <FinishedClip
      project={project}
      name={(becomes === 'changed' && made?.title) || title}
      shape={isShapeTold && t(`format_short.${FORMAT_NAMES[shapeOf(project)]}`)}
      length={!isOut && made && lengthTextOf(made)}
      film={filmNames(project.films)}
      change={isBeside ? t('clips.beside', { end: change }) : change}
      isPicked={chosen === 'changed' && !isOut}
      isOut={isOut}
      onToggle={toggleOf('changed')}
      // One that only goes because it would be like another one stays as it is by that.
      onToggleOut={toggleOf(isOut && chosen === 'changed' ? 'changed' : 'replaced')}
      onRename={rename}
      foot={
        shown && (
          <ClipFoot
            versions={shown}
            isKept={!made}
            hasHint={!isAlone}
            isOpenAtFirst={isOnly && leftOutOf(shown[0]) > 0}
            brief={made ? brief : withClipOpened(brief, shown[0], original)}
            {...{ original, projects, filmNames, onChange }}
          />
        )
      }
    />
  )
}

type FinishedClipProps = {
  project: Project
  /** What it is called from then on */
  name: string | null
  shape: string | false
  /** How long it will be */
  length?: string | false
  film?: string
  change: string | false
  isPicked: boolean
  isOut: boolean
  onToggle?: () => void
  onToggleOut?: () => void
  onRename: (title: string) => Promise<boolean>
  foot?: ReactNode
}

function FinishedClip({
  project,
  name: called,
  shape,
  length,
  film,
  change,
  onToggleOut,
  ...choice
}: FinishedClipProps) {
  const { t } = useTranslation('assistant')
  const name = called || t('result.untitled')
  const { isOut } = choice
  return (
    <ChoiceButton
      {...choice}
      picture={<ClipPicture clip={project} />}
      title={name}
      detail={[shape, change, length, film].filter(Boolean).join(' · ')}
      end={
        <IconButton
          size="xs"
          variant="ghost"
          shape="pill"
          aria-label={t('brief.clips.take_out', { title: name })}
          aria-pressed={isOut}
          title={t(isOut ? 'brief.clips.keep' : 'brief.clips.take_out', { title: name })}
          className="mr-2"
          onClick={onToggleOut}
        >
          {isOut ? <Undo2Icon /> : <XIcon />}
        </IconButton>
      }
    />
  )
}
