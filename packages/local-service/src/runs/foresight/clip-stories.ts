import {
  type ClipStory,
  clipsJoinedIn,
  firstNameIn,
  type ForeseenResult,
  joinedFor,
  partsTogether,
  piecesIn,
  placesJoined,
} from '@kavrix/service-records'

import { speechIn, stayingIn, titlesBySentence, titlesShowing } from '../../choosing/index.ts'
import type { Brief, JoinedClip } from '../brief.ts'
import { uncounted } from '../clips/counted-titles.ts'
import { isSaid } from '../clips/exact-clips.ts'
import { isJoined, toldPartsOf } from '../record/taken.ts'
import { type Known, storySaidIn } from './story-said.ts'

/** All that is said in the stories that a clip is put together of, or was before, and what of it the clip says */
function saidTogether(
  { title, projectId, parts }: ForeseenResult,
  known: Known,
  joins: JoinedClip[] = [],
): ClipStory | undefined {
  const { videos, taken } = known
  // One that was put together before gives clips that have no names of their own.
  const titles = placesJoined(joins).flatMap((places, at) =>
    places.map(() => (places.length === 1 ? joins[at]!.title : '')),
  )
  const pieces = clipsJoinedIn(parts).map((own, clip) => {
    const video = videos.find(({ source }) => source.mediaId === own[0]!.mediaId)
    const name = titles[clip] || (clip === 0 && firstNameIn(title))
    const byItself = () =>
      video && titlesShowing(speechIn({ videos, barred: [] }, video), toldPartsOf(own))[0]
    const said = storySaidIn({ projectId, parts: own }, known)
    const piece = { title: name || byItself() || '', parts: own }
    return said ? piecesIn({ ...piece, story: said.story })[0]! : { ...piece, sentences: [] }
  })
  const sentences = pieces.flatMap((piece, clip) =>
    piece.sentences.map((each) => ({ ...each, clip })),
  )
  if (sentences.length === 0) return undefined
  const shown = taken
    .filter((each) => projectId && each.projectId === projectId)
    .map(({ mediaId, startMs, endMs }) => ({ mediaId, startMs, endMs }))
  return {
    sentences,
    whole: partsTogether(pieces.map((piece) => piece.parts)),
    names: pieces.map((piece) => piece.title),
    ...(shown.length > 0 && { shown }),
  }
}

/** The story of a clip with what it says of it, and what it may be called by that */
function storyOf(clip: ForeseenResult, known: Known): ClipStory | undefined {
  const said = storySaidIn(clip, known)
  if (!said) return undefined
  const { speech, there, around, story } = said
  const { title } = clip
  const ranked = titlesBySentence(around)
  const name = uncounted(title)!
  const byItself = there.length > 0 ? titlesShowing(speech, toldPartsOf(there))[0] : name
  const isChosen = name !== byItself || !ranked.some(({ text }) => text === name)
  const chosen = {
    text: title,
    sentence: story.sentences.findIndex(({ text }) => isSaid(name, text)),
  }
  const titles = isChosen ? [chosen, ...ranked.filter(({ text }) => text !== name)] : ranked
  // Whoever has called it otherwise wants to keep that.
  return titles.length > 0 && titles[0]!.sentence >= 0 ? { ...story, titles } : story
}

/** The air around a sentence differs from clip to clip, and nobody is to read the same story again for that. */
const ABOUT_MS = 500

/** What is said in a clip, so that anybody may have it shorter by a click */
function withStaying(story?: ClipStory): ClipStory | undefined {
  if (!story) return undefined
  const stories = Map.groupBy(story.sentences, ({ clip }) => clip)
  const sentences = [...stories.values()].flatMap((own) => {
    const said = own.map(({ text, startMs, endMs }) => {
      return { text, lengthMs: Math.ceil((endMs - startMs) / ABOUT_MS) * ABOUT_MS }
    })
    const staying = stayingIn(said)
    return own.map((each, at) => ({ ...each, stays: staying[at] }))
  })
  return { ...story, sentences }
}

type Listed = Pick<Brief, 'clips' | 'results' | 'others' | 'joining' | 'further'>

/** What a card lists, each with its story and known by its place, whatever is chosen of that */
export function withStories<Plan extends Listed>(plan: Plan, known: Known): Plan {
  let count = 0
  const told = (result: ForeseenResult): ForeseenResult => ({
    ...result,
    id: String(++count),
    story: withStaying(
      isJoined(result.parts)
        ? saidTogether(result, known, joinedFor(plan, result))
        : storyOf(result, known),
    ),
  })
  const { results, others, joining, further } = plan
  return {
    ...plan,
    results: results?.map(told),
    others: others?.map(told),
    joining: joining?.map(told),
    further: further?.map(told),
  }
}
