import { type ForeseenResult, partsKeyOf } from './brief.ts'
import {
  type ClipStory,
  clipsJoinedIn,
  clipsLeftIn,
  partsTelling,
  partsTogether,
} from './clip-story.ts'
import { uncounted } from './clip-titles.ts'
import { firstNameIn, titleTogether } from './joined-clips.ts'
import type { PlannedClip } from './planned-clip.ts'

type Shown = ForeseenResult['parts']

/** One of the clips that another one is put together of, with all that it may say; of any other clip, that itself */
export type ClipPiece = Pick<ForeseenResult, 'title' | 'parts'> & Pick<ClipStory, 'sentences'>

/** What a clip shows, one after the other, as far as somebody may choose it */
export function piecesIn({
  title,
  parts,
  story,
}: Pick<ForeseenResult, 'title' | 'parts' | 'story'>): ClipPiece[] {
  const { sentences = [], names = [], whole = parts } = story ?? {}
  if (story && !story.whole) {
    const { mediaId } = parts[0]!
    const said = sentences.map((each) => ({ ...each, isSaid: true }))
    const told = partsTelling({ ...story, sentences: said })
    const all = told.map((part) => ({ mediaId, ...part }))
    return [{ title: uncounted(title), parts: all, sentences }]
  }
  return clipsJoinedIn(whole).map((own, at) => ({
    title: names[at] ?? '',
    parts: partsTogether([own]),
    sentences: sentences.filter(({ clip }) => clip === at),
  }))
}

/** A clip that is called by the first of its clips that somebody has left in, unless it has a name of its own */
export function titledAnew(clip: ForeseenResult): ForeseenResult {
  const { names = [], sentences = [] } = clip.story ?? {}
  const name = names[sentences.find(({ isSaid }) => isSaid)?.clip ?? 0]
  const isOwnName = !firstNameIn(clip.title) && !names.includes(clip.title)
  if (clip.isNamed || !name || isOwnName) return clip
  const title = titleTogether(name, clipsJoinedIn(clip.parts).length - 1)
  return { ...clip, title, headline: name }
}

/** A clip that shows these, one after the other */
export function clipOfPieces(clip: ForeseenResult, pieces: ClipPiece[]): ForeseenResult {
  const whole = partsTogether(pieces.map(({ parts }) => parts))
  if (!clip.story) return { ...clip, parts: whole }
  const before = new Set(piecesIn(clip).map(({ parts }) => partsKeyOf(parts)))
  const sentences = pieces.flatMap((piece, at) => {
    // A finished one has said nothing of what comes in.
    const isFurther = clip.projectId !== undefined && !before.has(partsKeyOf(piece.parts))
    return piece.sentences.map((each) => ({
      ...each,
      clip: at,
      ...(isFurther && { wasSaid: false }),
    }))
  })
  const names = pieces.map(({ title }) => title)
  const story = { ...clip.story, sentences, whole, names }
  // One that was alone is called by what it says now.
  const title = clip.story.whole || clip.isNamed ? clip.title : names[0]!
  const parts = partsTogether(clipsLeftIn(story))
  return titledAnew({ ...clip, title, parts, story, isExact: true })
}

/** Whether both show something of the same */
export const doShareFilm = (one: Shown, other: Shown): boolean =>
  one.some(({ mediaId, startMs, endMs }) =>
    other.some((each) => each.mediaId === mediaId && each.startMs < endMs && each.endMs > startMs),
  )

const keyOf = (shown: Pick<ClipPiece, 'parts'>[]): string =>
  partsKeyOf(shown.flatMap(({ parts }) => parts))

/** What a plan does with a new clip of which somebody has chosen what it is put together of */
export function lookShowing(look: PlannedClip, clip: ForeseenResult): PlannedClip {
  const isJoined = clip.parts.some(({ isJoint }) => isJoint)
  if (!isJoined && !clip.story?.whole) return look
  const { joins: before = [], lasting: _ofOne, ...own } = look
  if (!isJoined) return { ...own, becomes: 'new' }
  const pieces = piecesIn(clip)
  if (keyOf(before) === keyOf(pieces)) return look
  const singles = before.filter(({ parts }) => clipsJoinedIn(parts).length === 1)
  const joins = pieces.map(
    ({ title, parts }) =>
      singles.find((each) => doShareFilm(each.parts, parts)) ?? { title, parts },
  )
  if (before.length > 0) return { ...look, joins }
  return { ...own, becomes: 'joined', joins, aspect: clip.aspect, isAsLong: true }
}
