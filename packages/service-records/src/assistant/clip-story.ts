import { z } from 'zod/mini'

import { listOf } from '../limited.ts'

export const stretchSchema = z.object({ startMs: z.number(), endMs: z.number() })
type Stretch = z.infer<typeof stretchSchema>

export const partSchema = z.extend(stretchSchema, { mediaId: z.string() })
/** Something of its story is left out before those that are cut, and a joint begins another clip that was put behind. */
export const shownPartSchema = z.extend(partSchema, {
  isCut: z.optional(z.literal(true)),
  isJoint: z.optional(z.literal(true)),
})
type ShownPart = z.infer<typeof shownPartSchema>

export const clipStorySchema = z.object({
  sentences: listOf(
    z.extend(stretchSchema, {
      text: z.string(),
      isSaid: z.boolean(),
      /** The finished clip that is shown anew says it. */
      wasSaid: z.optional(z.boolean()),
      /** Which clip says it, by its place, of those that one is put together of */
      clip: z.optional(z.int()),
      /** How long it stays while its story gets shorter, from 0 for what goes first to 1 */
      stays: z.optional(z.number()),
    }),
  ).check(z.minLength(1)),
  /** Pauses, which no clip of its plan shows */
  skipped: z.optional(listOf(stretchSchema)),
  /** What a clip that was put together shows if it says all of this */
  whole: z.optional(listOf(shownPartSchema)),
  /** What each of the clips is called that it was put together of */
  names: z.optional(listOf(z.string())),
  /** What the finished one shows that it shows anew, in that one's order */
  shown: z.optional(listOf(partSchema)),
  /** What a clip of it may be called, the best first, each with the place of the sentence that says so */
  titles: z.optional(listOf(z.object({ text: z.string(), sentence: z.int() }))),
})
/** All that is said in the story of a clip, and what of it the clip says */
export type ClipStory = z.infer<typeof clipStorySchema>

/** What a clip shows, and what it is called by that */
type ToldClip = {
  title: string
  headline: string
  parts: ShownPart[]
  story?: ClipStory
  isExact?: true
  isNamed?: true
}

/** The parts of each clip that one was put together of, or else all of its own */
export const clipsJoinedIn = <Shown extends { isJoint?: true }>(parts: Shown[]): Shown[][] =>
  parts.reduce<Shown[][]>((clips, part) => {
    if (clips.length === 0 || part.isJoint) clips.push([part])
    else clips.at(-1)!.push(part)
    return clips
  }, [])

/** What a clip shows that is put together of these */
export const partsTogether = (clips: ShownPart[][]): ShownPart[] =>
  clips
    .filter(({ length }) => length > 0)
    .flatMap((parts, place) =>
      parts.map(({ isJoint: _before, ...part }, at) => {
        const { isCut: _first, ...opening } = part
        if (at > 0) return part
        return place > 0 ? { ...opening, isJoint: true as const } : opening
      }),
    )

/** What is left of a stretch without these, which are in their order */
function withoutAll({ startMs, endMs }: Stretch, skipped: Stretch[]): Stretch[] {
  const own = skipped.filter((each) => each.startMs < endMs && each.endMs > startMs)
  const starts = [startMs, ...own.map((each) => each.endMs)]
  const ends = [...own.map((each) => each.startMs), endMs]
  return starts
    .map((start, at) => ({ startMs: start, endMs: ends[at]! }))
    .filter((each) => each.endMs > each.startMs)
}

/** The parts of its film in which something is said: sentences that follow one another are one. */
function partsSaying<Part extends Stretch>(
  sentences: ClipStory['sentences'],
  partsIn: (stretch: Stretch) => Part[],
): (Part & { isCut?: true })[] {
  const stretches = sentences.reduce<Stretch[]>((all, { isSaid, startMs, endMs }, at) => {
    if (!isSaid) return all
    const last = sentences[at - 1]?.isSaid ? all.pop() : undefined
    return [...all, { startMs: last?.startMs ?? startMs, endMs }]
  }, [])
  return stretches.flatMap((stretch, place) =>
    partsIn(stretch).map((part, at) =>
      place > 0 && at === 0 ? { ...part, isCut: true as const } : part,
    ),
  )
}

/** The parts of its film that a story is told in */
export const partsTelling = ({
  sentences,
  skipped = [],
}: ClipStory): (Stretch & { isCut?: true })[] =>
  partsSaying(sentences, (stretch) => withoutAll(stretch, skipped))

/** What is left of each clip that one was put together of, by what it says */
export const clipsLeftIn = ({ sentences, whole = [] }: ClipStory): ShownPart[][] =>
  clipsJoinedIn(whole).map((parts, clip) => {
    const own = sentences.filter((each) => each.clip === clip)
    if (own.every(({ isSaid }) => isSaid)) return parts
    // It begins and ends as it did, as far as it still says that.
    const told = own.map((each, at) => ({
      ...each,
      ...(at === 0 && { startMs: 0 }),
      ...(at === own.length - 1 && { endMs: Infinity }),
    }))
    return partsSaying(told, ({ startMs, endMs }) =>
      parts
        .map((part) => ({
          ...part,
          startMs: Math.max(part.startMs, startMs),
          endMs: Math.min(part.endMs, endMs),
        }))
        .filter((part) => part.endMs > part.startMs),
    )
  })

/** The places of the sentences that a clip says */
export const placesSaid = ({ story }: Pick<ToldClip, 'story'>): number[] =>
  story?.sentences.flatMap(({ isSaid }, at) => (isSaid ? at : [])) ?? []

/**
 * A clip that says just these sentences of its story, by their places, and is called by what is said in it. Nothing
 * where none of them is left.
 */
export function clipSaying<Clip extends ToldClip>(clip: Clip, places: number[]): Clip | undefined {
  const { title, headline, parts, story, isNamed } = clip
  const said = new Set(places)
  const sentences = story?.sentences.map((each, at) => ({ ...each, isSaid: said.has(at) })) ?? []
  if (!story || !sentences.some(({ isSaid }) => isSaid)) return undefined
  if (sentences.every(({ isSaid }, at) => isSaid === story.sentences[at]!.isSaid)) return clip
  const next = { ...story, sentences }
  if (story.whole)
    return { ...clip, parts: partsTogether(clipsLeftIn(next)), story: next, isExact: true }
  const { titles = [] } = story
  const name = titles.find(({ sentence }) => said.has(sentence))?.text ?? title
  const isOfStory = headline === title ? !isNamed : titles.some(({ text }) => text === headline)
  const { mediaId } = parts[0]!
  return {
    ...clip,
    title: isNamed ? title : name,
    headline: isOfStory ? name : headline,
    parts: partsTelling(next).map((part) => ({ mediaId, ...part })),
    story: next,
    isExact: true,
  }
}
