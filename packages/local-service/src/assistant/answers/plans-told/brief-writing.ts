import type { StoredMedia } from '../../../media/media-record.ts'
import { aspectOf } from '../../../projects/clip-document.ts'
import type { StoredProject } from '../../../projects/stored-project.ts'
import { askedOf } from '../../../requests/index.ts'
import { type Brief, clipsThat, type Goal, isMade, type PlannedClip } from '../../../runs/brief.ts'
import { resultIn } from '../../wish/finished-clips/clips-there.ts'
import type { ShapedWish, Wish } from '../../wish/wish.ts'

const ONE_VIDEO = /\b(?:one|single) (?:\w+ )?video\b|\b(?:join|merge|combine)\b/i

type Link = NonNullable<NonNullable<Brief['refs']>['links']>[number]

const linkTo = (url: string): Link => ({
  url,
  use: 'both',
  kind: /youtu\.?be|tiktok|vimeo/.test(url) ? 'video' : 'web',
})

export function briefOf(
  wish: ShapedWish,
  goal: Goal,
  { media, resources }: Pick<Brief, 'media' | 'resources'>,
  language: string,
): Brief {
  const { request, aspect = '9:16', family, color, clips, shows, refused } = wish
  const { baseProject = null } = wish
  const level = resources?.length ? 'advanced' : (wish.level ?? 'basic')
  const links = wish.links.map(linkTo)
  const edits = ONE_VIDEO.test(request) ? 1 : media.length
  // The same teaser in another shape may come with a further one.
  const teasers = clips?.filter(isMade).length || 1
  const outputs = { CLIPS: wish.count ?? 1, EDIT: edits, TEASER: teasers }[goal]
  return {
    goal,
    request,
    format: { aspect },
    outputs: baseProject ? 1 : outputs,
    language,
    platforms: [],
    media,
    baseProject,
    tier: 'standard',
    level,
    ...(level === 'advanced' && family && { editStyle: { family } }),
    ...(color && { style: { colors: [color] } }),
    ...(links.length > 0 && { refs: { links } }),
    ...(resources?.length && { resources }),
    ...(clips && { clips }),
    ...(shows && { shows }),
    ...(refused && { refused }),
    ...(wish.isCountOpen && { isCountOpen: true }),
  }
}

/**
 * A clip that stays, though it went before, comes back: its card says so, and its run brings it. One that went goes no
 * further: it is among those from before.
 */
export function withReturning(brief: Brief, own: StoredProject[]): Brief {
  const gone = new Set(own.flatMap(({ isEarlier, projectId }) => (isEarlier ? projectId : [])))
  const isReturning = ({ projectId = '', becomes }: PlannedClip): boolean =>
    becomes === 'kept' && gone.has(projectId)
  const clips = brief.clips
    ?.filter(({ projectId = '', becomes }) => becomes !== 'replaced' || !gone.has(projectId))
    .map((clip) => (isReturning(clip) ? { ...clip, isBack: true } : clip))
  return clips ? { ...brief, clips } : brief
}

/** Beside a summary or a teaser, the clips that are there stay, and its card lists them. */
export function withThoseStaying(brief: Brief, present: string[]): Brief {
  if (brief.clips || brief.goal !== 'TEASER' || present.length === 0) return brief
  const staying = present.map((projectId): PlannedClip => ({ projectId, becomes: 'kept' }))
  const made = Array.from({ length: brief.outputs }, (): PlannedClip => ({ becomes: 'new' }))
  return { ...brief, clips: [...staying, ...made] }
}

/** The plan that would make finished clips as they are, to compare with the one that changes them. */
export function briefAsMade(wish: Wish, { goal, format, language, ...brief }: Brief): Brief {
  const clips = clipsThat(brief, 'changed').map((projectId): PlannedClip => {
    const aspect = resultIn(wish, projectId)?.shape
    return { projectId, becomes: 'changed', aspect, isAsLong: true }
  })
  const made = { ...wish.from!, aspect: format.aspect, clips, count: clips.length }
  return briefOf(made, goal, brief, language)
}

/** Who only minds the cuts wants the same picture back. */
export function inOwnShape(wish: Wish, { width, height }: StoredMedia): ShapedWish {
  const { aspect, goal, request } = wish
  if (aspect && aspect !== 'own') return { ...wish, aspect }
  const { isPauseless, isRetakeless } = askedOf(request)
  const isSame = aspect === 'own' || (goal === 'EDIT' && (isPauseless || isRetakeless))
  const isKnown = isSame && width && height
  return { ...wish, aspect: isKnown ? aspectOf({ width, height }) : undefined }
}
