import { isDeepStrictEqual } from 'node:util'

import type { MediaShelf } from '../../../media/media-shelf.ts'
import { askedOf, clockOf } from '../../../requests/index.ts'
import { type Brief, clipsThat, levelOf, looksOf } from '../../../runs/brief.ts'
import { newStoriesIn } from '../../../runs/foresight/foreseen-results.ts'
import { filled, REPLIES } from '../../replies.ts'
import { formOf, type Wish } from '../../wish/wish.ts'

const MOST_NAMES = 3

/** What the assistant does for a plan that it has not shown before */
export function promiseOf({ goal, request, level, others }: Brief): string {
  const { briefs } = REPLIES
  if (others) return briefs.found
  const { isSummary, isPauseless, isRetakeless } = askedOf(request)
  if (goal === 'CLIPS' && isSummary) return briefs.summary
  if (goal === 'EDIT' && isRetakeless) return briefs.retakeless
  if (goal === 'EDIT' && isPauseless) return briefs.pauseless
  return goal === 'EDIT' && level === 'advanced' ? briefs.professional : briefs[goal]
}

/** Which of the person's own pictures and clips are shown. */
export function materialTold({ resources = [] }: Brief, media: MediaShelf): string[] {
  const names = resources.map(({ mediaId }) => {
    const { name, fileName } = media.get(mediaId)!
    return `“${name ?? fileName.replace(/\.\w+$/, '')}”`
  })
  if (names.length === 0) return []
  const { some, many } = REPLIES.material
  return names.length > MOST_NAMES
    ? [many.replace('{count}', String(names.length))]
    : [some.replace('{names}', () => new Intl.ListFormat('en').format(names))]
}

/** Which stories the new clips of a plan show, and where in which film */
export function showsTold(brief: Brief, films: MediaShelf): string[] {
  const { clips, media } = brief
  const { one, new: ofNew, many, several, story, ofFilm } = REPLIES.shows
  const isBeside = clips?.some(({ becomes }) => becomes === 'changed')
  const told = (newStoriesIn(brief) ?? []).map(({ title, mediaId, startMs }) => {
    const time = clockOf(startMs)
    const film = films.get(mediaId)?.name
    return { title, place: media.length > 1 && film ? filled(ofFilm, { time, film }) : time }
  })
  const [first] = told
  if (!first) return []
  if (told.length === 1) return [filled(isBeside ? ofNew : one, first)]
  const lines = told.map((each, at) => filled(story, { ...each, number: at + 1 }))
  return [[isBeside ? several : many, ...lines, ''].join('\n')]
}

export const isSamePlan = (earlier: Brief, brief: Brief): boolean => {
  const essenceOf = (plan: Brief) => {
    const { goal, level, media, request, resources, editStyle, style } = plan
    const { isPauseless, isRetakeless, places, credits: _limit, ...others } = askedOf(request)
    const asked = [isPauseless, isRetakeless, places, goal !== 'EDIT' && others]
    const ofClips = [clipsThat(plan, 'changed'), clipsThat(plan, 'replaced')]
    const beside = plan.clips?.map(({ isBeside = false }) => isBeside)
    const back = plan.clips?.flatMap(({ projectId, isBack }) => (isBack && projectId) || []) ?? []
    const clips = [looksOf(plan), ...ofClips, beside?.includes(true) ? beside : [], back]
    const shows = newStoriesIn(plan)?.map(
      ({ mediaId, startMs, endMs, parts = [{ startMs, endMs }] }) => [
        mediaId,
        parts.map((part) => [part.startMs, part.endMs]),
      ],
    )
    return [
      goal,
      clips,
      level,
      media,
      asked,
      resources,
      editStyle,
      style,
      shows ?? [],
      plan.refused,
    ]
  }
  return isDeepStrictEqual(essenceOf(earlier), essenceOf(brief))
}

/** What a message has made different beside the line that tells the plan. */
export function changesTold(earlier: Brief, brief: Brief, { isDone, latest }: Wish): string[] {
  const { aspect } = brief.format
  const way = levelOf(brief)
  const named = latest?.said.looks
  const looks = [
    ...(named?.aspect && aspect !== earlier.format.aspect ? [REPLIES.shapes[aspect]] : []),
    ...(named?.level && way !== levelOf(earlier) ? [REPLIES.ways[way]] : []),
  ]
  const form = formOf(earlier)
  // A summary may stay, as a clip among others.
  const isBeside = brief.clips?.some(({ joins }) => joins) === true
  const isOtherForm = !isDone && form !== undefined && form !== formOf(brief) && !isBeside
  const changed = isDone ? REPLIES.nextAs : REPLIES.amendedTo
  return [
    ...(looks.length > 0 ? [filled(changed, { changes: looks.join(', ') })] : []),
    ...(isOtherForm ? [filled(REPLIES.instead, { form: REPLIES.kinds[form] })] : []),
  ]
}
